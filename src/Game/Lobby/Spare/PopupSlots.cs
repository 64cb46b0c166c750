using Tessarn.Game.Lobby.Root;

namespace Tessarn.Game.Lobby.Spare;

/// <summary>The lobby's popups by their earlier names.</summary>
public static class PopupSlots
{
    extension(MasterControl lobby)
    {
        public SceneObject? ActiveOP { get => lobby.activeOP; set => lobby.activeOP = value; }
        public SceneObject? ActiveSP { get => lobby.activeSP; set => lobby.activeSP = value; }
        public SceneObject? ActiveTP { get => lobby.activeTP; set => lobby.activeTP = value; }
    }
}
