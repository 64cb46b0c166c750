using System.Globalization;

namespace Tessarn.Shared.Base.Spare;

/// <summary>More places of resources, distances, times and angles.</summary>
public static class MoreTools
{
    extension(GameConfig)
    {
        /// <summary>A squared distance.</summary>
        public static float maxAntiAirDis => GameConfig.AntiAirReach * GameConfig.AntiAirReach;
    }

    extension(ResourceLoader)
    {
        public static string SHIP_PATH => "Prefab/Ships/uShip_";
        public static string SHIP_LODPATH => "Prefab/Ships/uShiplod_";
        public static string FIGHTER_PATH => "Prefab/Ships/fighter_";
        public static string AIRPORT_PATH => "Prefab/Ships/Airport";
        public static string PARTICLE_PATH => "ParticlesPrefab/";
        public static string FLAGTEX_PATH => "FlagTex/";
        public static string SHIPTEX_PATH => "ShipTex/";
        public static string PARTSTEX_PATH => "PartsTex/";
        public static string? loadPartsTexture(string part) => ResourceLoader.loadTexture(ResourceLoader.PARTSTEX_PATH + part);
        public static string? loadShipTexture(string ship) => ResourceLoader.loadTexture(ResourceLoader.SHIPTEX_PATH + ship);
    }

    extension(GameTime)
    {
        public static long GetServerPingTime() => GameTime.GetLocalTick() - GameTime.timeDif * 1000;
        public static long DateTimeToMilliseconds(DateTime dt) => (dt.AddHours(-8) - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;
        public static DateTime LocalTime2GreenwishTime(DateTime lacalTime) => lacalTime - TimeZoneInfo.Local.GetUtcOffset(lacalTime);
        public static string GetTimeToString() => DateTime.UnixEpoch.AddSeconds(GameTime.GetLocalTime()).ToString("T", CultureInfo.CurrentCulture);
    }

    extension(MathSP)
    {
        public static float FlipRad(float rad) => MathSP.ClampRadian(rad + MathF.PI);
        public static float FlipDegree(float deg) => MathSP.ClampDegree(deg + 180);
        public static float FlipAngleAxis(float ang) => -ang;
        public static Vector3 FollowRot(Vector3 from, Vector3 to, Vector3 follow) =>
            MathSP.FollowRotFast(Vector3.Normalize(from), Vector3.Normalize(to), follow);
        public static float CalcScale(float chp, float mhp) => chp / mhp;
        public static float GetCross(Vector2 p1, Vector2 p2, Vector2 p) => (p2.X - p1.X) * (p.Y - p1.Y) - (p2.Y - p1.Y) * (p.X - p1.X);
        /// <summary>Whether a point lies in a convex quadrilateral or on its edge.</summary>
        public static bool TestPoint(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2 p) =>
            MathSP.GetCross(p1, p2, p) * MathSP.GetCross(p3, p4, p) >= 0 && MathSP.GetCross(p2, p3, p) * MathSP.GetCross(p4, p1, p) >= 0;
    }
}
