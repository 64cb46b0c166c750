using System.Reflection;
using Tessarn.Engine.Resources;

namespace Tessarn.Game.Flow;

/// <summary>The two assemblies that the game is made of: what it shares with its servers, and itself.</summary>
public static class Floors
{
    public static readonly Assembly[] All = [typeof(GameConfig).Assembly, typeof(Floors).Assembly];

    /// <summary>Makes the game's components known to templates.</summary>
    public static void Register() => Array.ForEach(All, ComponentTypes.Register);
}
