using Tessarn.Game.Ui;

namespace Tessarn.Game.Core;

/// <summary>The developers' window over the running game.</summary>
public sealed class DebugToolsUI : ButtonInterface
{
    public void Init() { }
}
