using System.Globalization;
using Tessarn.Game.Battle.Controls;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Battle.Marks;
using Tessarn.Game.Battle.Session;
using Tessarn.Game.Battle.World;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Shared.Protocol.Records;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Battle.Spare;

/// <summary>What a battle could be asked and told besides.</summary>
public static class BattleQuestions
{
    static PhysicsShipObj Own => GameCore.Instance.battle!.remoteWorld!.selfShip;

    extension(GameBattle)
    {
        public static int matchPoint => BattleContext.Current.MatchPoint;
        public static int remoteStop => BattleContext.Current.RemoteStop;
        public static List<Vector2>? escorts => BattleContext.Current.Escorts;
        public static float readyoverTime => GameBattle.FreezeTime;
        public static float overTime => GameBattle.BannerTime;
    }

    extension(GameBattle battle)
    {
        public void RefreshUpdateCd() => battle.ReloadAndSteer();
    }

    extension(AssaultPointObj point)
    {
        /// <summary>The ring follows the point in each frame, and is never behind.</summary>
        public bool pointHasChange => false;
    }

    extension(ViewShipObj ship)
    {
        public void ShowDisconnectIcon(bool shown) => ship.shipUI?.SetDisconect(shown);
        public Transform? GetCannonTransById(int id) => ship.GetCannonById(id)?.trans;
        public List<DelayFireVar> GetFireCmd(Vector2 hitPos, Vector2 shipPos, out FireRef refuse, float maxSpreadDis, float maxAttackRange) =>
            ship.TakeOrders(hitPos, shipPos, out refuse, maxSpreadDis, maxAttackRange);
        public PB_TN_FireCmd GetFireCmd(DelayFireVar dfv, Vector2 shipPos, float orgAng) => ViewShipObj.Shoot(dfv, orgAng);
        public List<PB_TN_FireCmd> GetSubFireCmd(Vector2 hitPos, out FireRef refuse, out bool OOR) => ship.ShootSecondary(hitPos, out refuse, out OOR);
    }

    extension(CannonObject mount)
    {
        /// <summary>A salvo, or a torpedo, has left the own ship and its mount still reloads.</summary>
        public static bool tempFirstFire => Reloads(ShipDB.GUN_CANNON);
        public static bool tempFirstTorpedo => Reloads(ShipDB.GUN_TORPEDO);

        public bool prepareFire => mount.isFire;
        public bool ReadyFire() => mount.TakeOrder();
        public FireRef GetFiresState() => mount.TakeRefusal();
        public void ResetReadyFire() => mount.awaitsAnswer = false;
        public PB_TN_FireCmd? GetFireCmd(bool forceFire) => mount.IsSubGun() ? mount.ShootSecondary(forceFire) : mount.Shoot();
        /// <summary>Seconds that the own ship's mount takes to reload.</summary>
        public float GetCoolDown() => Own.GetReload(mount.property, mount.GetPlanSubTime() > 0);

        static bool Reloads(string type) => Own.viewObj is ViewShipObj ship && ship.cannon.Exists(gun => gun.property.type == type && gun.cd);
    }

    extension(ViewWorld view)
    {
        /// <summary>An enemy is locked, and the ship has weapons for him: without them nobody is.</summary>
        public bool isTargetEnemy => view.anyEnemyLock;
        public void SetUI(bool shown) => view.SetLockUI(!shown);
    }

    extension(PlayerController hands)
    {
        public void Stop() => hands.Reset();
        public void UpdateSpeedFillAmount() => hands.ShowWeaponsAndAir();
    }

    extension(ShipUI plate)
    {
        /// <summary>A plate says nothing of a lost connection: the ship goes on by itself.</summary>
        public void SetDisconect(bool b) { }
    }

    extension(ShowFps figures)
    {
        public int hp => Own.property.hp;
        public int damage => Own.property.damage;
        public int subDamage => Own.property.subGunDamage;
        public int torpedoDamage => Own.property.torpedoDamage;
        public float nm => Own.GetNauticalMile();
        public float km => Own.GetLinearSpeed();

        public void SetGameBattle(GameBattle b) => figures.InitDic(BattleContext.Current.Sync.DumpInfo());
        public float GetFps() => ShowFps.f_Fps;
        public void Switch() => GameConfig.SHOWPROFILER = !GameConfig.SHOWPROFILER;
    }

    extension(GameCore)
    {
        /// <summary>Keeps which of two ways to steer by touch was chosen.</summary>
        public static void ChangeControl(int i) => TessarnFileMgr.Instance.SaveControlMode(i.ToString(CultureInfo.InvariantCulture));
    }

    extension(BattleGuide guide)
    {
        /// <summary>The view is held on the point that is to be taken: no lesson asks for it now.</summary>
        public bool mLockFoothold => false;
        public float GetTargetRad(float cameraAngle) => guide.Point is { } point ? guide.Aside(new(point.x, point.y), cameraAngle) : 0;
    }

    extension(TorpedoWarning ring)
    {
        public Action<string, bool>? warningAction => null;
    }

    extension(KillPanel panel)
    {
        public void ShowHit(int hit) => panel.ShowHit(GUN_TYPE.GUN_HE_CANNON, hit);
        public void ShowMGHit(int hit) => panel.ShowHit(GUN_TYPE.GUN_SUB_GUN, hit);
        public void ShowTPHit(int hit) => panel.ShowHit(GUN_TYPE.GUN_TORPEDO, hit);
        public void ShowFTHit(int hit) => panel.ShowHit(GUN_TYPE.GUN_PLANE, hit);
        public void ShowDBHit(int hit) => panel.ShowHit(GUN_TYPE.GUN_DEPTH_BOMB, hit);
    }

    extension(BatUISource hud)
    {
        /// <summary>A button for whatever a lesson wants touched next. None does.</summary>
        public GuideTouchBtn? iconGuide => null;

        /// <summary>Shows nothing: hints at the side were given up.</summary>
        public void SetSideHintText(string hint, bool forceShow) { }

        public void UpdateTeamdeathUI() => hud.tdmTrans.Refresh();
        public void UpdateFoothUI() => hud.foothTrans.Refresh();
        public void ShowFinalFoothUI(PB_TN_SC_GameOver over) => hud.foothTrans.ShowFinal(over);
        public void UpdateEscortUI() => hud.escortTrans.Refresh();
        public void ShowFinalEscortUI() => hud.escortTrans.ShowFinal(new());
        public void UpdateAssaultPointUI() => hud.assaultTrans.Refresh();
        public void UpdateAirportModeUI() => hud.airportTrans.Refresh();

        public void ChooseModeSure() => hud.CloseSettings();
        public void Mode1() => hud.ChooseMode(1);
        public void Mode2() => hud.ChooseMode(0);

        void ChooseMode(int saved)
        {
            hud.pc.Reset();
            GameCore.ChangeControl(saved);
        }
    }
}

/// <summary>The points that both sides have won, in the viewer's order, for an interface that shows them.</summary>
public sealed class MatchScore
{
    public int selfTeamScore { get; private set; }
    public int emyTeamScore { get; private set; }

    public void StartRun(PB_TN_SC_DynamicGameInfo info) => (selfTeamScore, emyTeamScore) =
        GameBattle.selfTeamId == TEAM_TYPE.TEAM_1 ? ((int)info.team1_score, (int)info.team2_score) : ((int)info.team2_score, (int)info.team1_score);

    /// <summary>Listens to the world's <see cref="RemoteWorld.matchPoint"/>.</summary>
    public void AddMatchPoint(TEAM_TYPE team)
    {
        Outlog.Debug($"tid = {team} matchpoint = {GameBattle.matchPoint}");
        if (team == GameBattle.selfTeamId) selfTeamScore = Math.Min(selfTeamScore + 1, GameBattle.matchPoint);
        else emyTeamScore = Math.Min(emyTeamScore + 1, GameBattle.matchPoint);
    }
}
