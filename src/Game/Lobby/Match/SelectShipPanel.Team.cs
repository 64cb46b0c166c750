using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Battle.Hud;
using Tessarn.Game.Flow;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;
using Tessarn.Shared.Sim;

namespace Tessarn.Game.Lobby.Match;

/// <summary>What the own team chooses and says, and where it will fight.</summary>
partial class SelectShipPanel
{
    const string SELECT_NAME_SELF = "select_name_bg_self", SELECT_NAME_ALLY = "select_name_bg_player", SELECT_SHIP_EFFECT = "SelectShipEffect";
    const float SpeechTime = 3, BubbleTail = 12;

    readonly Dictionary<uint, SceneObject> itemChatDic = [];

    public MapCard itemMap = null!;
    public QuickChat itemChat = null!;
    public SceneObject itemVC = null!;
    public AgoraModules voice = null!;

    Transform GridTeam => itemTop.Child<Transform>("SpriteTB/GridShip");

    public void SetTopGridShip()
    {
        foreach (var mate in allyInfo)
        {
            if (ResourceLoader.CreateAndInitObject("RerodeviPrefab/ItemShipSelect", GridTeam)?.Transform is not { } card) return;
            var (player, isSelf) = (mate.prepare_info!, mate.prepare_info!.is_you);
            var bubble = itemChatDic[mate.player_id] = card.Child<SceneObject>("ItemChatMsg");
            bubble.Transform.LocalScale = Vector3.Zero;
            card.Child<Sprite>("ItemName").SpriteName = isSelf ? SELECT_NAME_SELF : SELECT_NAME_ALLY;
            card.Child<Sprite>("ItemName/SpriteRegion").SpriteName = player.user_data.country;
            var name = card.Child<Label>("ItemName/LabelName");
            name.Text = TextTool.Instance.Filter(player.user_data.nickname, out _);
            name.Color = isSelf ? SideColors.Self : SideColors.Own;
            foreach (var part in (ReadOnlySpan<string>)["SpriteSelect", "SpriteDisable", "ItemStar"])
                card.Child<SceneObject>("ItemSelect/" + part).Active = false;
            if (isSelf) AddSelfSelectEffect(card);
        }
        GridTeam.Object.Get<Layout>()?.Reposition();
        RefreshTopGridShip();
        RefreshTopGridShipVoice();
    }

    public static void AddSelfSelectEffect(Transform card)
    {
        if (ResourceLoader.CreateAndInitObject("RerodeviPrefab/ItemSelectShipEffect", card) is not { } effect) return;
        effect.Name = SELECT_SHIP_EFFECT;
        effect.Transform.Child<SceneObject>("ItemEffect").Active = false;
    }

    public void RefreshTopGridShip()
    {
        for (var i = 0; i < allyInfo.Count; i++)
        {
            var (card, choice) = (GridTeam.GetChild(i), allyInfo[i].prepare_info!.ship_select);
            var (face, ready) = (card.Child<Transform>("ItemSelect"), card.Child<SceneObject>("ItemSelect/SpriteReady"));
            face.Object.Active = choice.ship_data != null;
            card.Child<SceneObject>("ItemNotSelect").Active = choice.ship_data == null;
            if (choice.ship_data is not { } ship)
            {
                face.Child<Sprite>("SpriteShip").SpriteName = "";
                continue;
            }
            var isReady = choice.state == Confirmed;
            if (isReady && !ready.Active) AudioTools.Instance.PlayOE("ChooseShip");
            ready.Active = isReady;
            PlaySelectEffect(card, ShipImg((int)ship.ship_id));
            RefreshShipInfo(card.Child<ShipCard>("ItemSelect"), ship);
        }
    }

    /// <summary>The own card flashes when its ship changes.</summary>
    public static void PlaySelectEffect(Transform card, string newShip)
    {
        if (card.Find(SELECT_SHIP_EFFECT) is not { } effect || card.Child<Sprite>("ItemSelect/SpriteShip").SpriteName == newShip) return;
        effect.Child<SceneObject>("ItemEffect").Restart();
    }

    public void RefreshTopGridShipVoice()
    {
        for (var i = 0; i < allyInfo.Count; i++)
        {
            var (mark, voice) = (GridTeam.GetChild(i).Child<Sprite>("ItemName/SpriteVoice"), allyInfo[i].prepare_info!.voice_chat);
            mark.Object.Active = voice.speak || voice.hear;
            mark.SpriteName = voice.speak ? "logo_speak" : "logo_hear";
        }
    }

    public void SetChat()
    {
        itemChat.Object.Active = Owner.IsTrained;
        if (Owner.IsTrained) itemChat.Init(Owner.clientConfig!.syschatSelect, "SYSCHAT_SELECT_", ShowCurrentMsg, pause: 0);
    }

    public void SetVC()
    {
        itemVC.Active = Owner.IsTrained && Owner.extData.CheckIsVip();
        if (itemVC.Active) GameCore.Instance.SendChatByCustom(itemVC.Transform.Child<TextInput>("BtnChat"), ShowCurrentMsg);
    }

    /// <summary>What a mate says hangs under the card for a while.</summary>
    public void ShowCurrentMsg(uint playerId, string text)
    {
        if (!this.IsAlive() || text.Length == 0 || !itemChatDic.TryGetValue(playerId, out var bubble)) return;
        var words = bubble.Transform.Child<Label>("LabelMsg");
        words.Text = BatUISource.Said(text);
        bubble.Get<Sprite>()!.Height = words.Height - 2 * words.Transform.LocalPosition.Y - BubbleTail;
        bubble.Transform.LocalScale = Vector3.One;
        TweenScale.Begin(bubble, 0.3f, Vector3.Zero).Delay = SpeechTime;
    }

    public void SetItemMap()
    {
        var room = ReadyGameData.Instance.gameInfo!;
        itemMap.Show(ShipDB.GetMapInfo((int)room.map_id)!, room.mode, Self.team);
    }
}
