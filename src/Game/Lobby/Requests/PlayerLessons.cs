namespace Tessarn.Game.Lobby.Requests;

public static class PlayerLessons
{
    extension(Player player)
    {
        /// <summary>A lesson has been learnt: the account remembers it, here and on the server.</summary>
        public void FinishLesson(string lesson)
        {
            if (player.CheckGuideFinish(lesson)) return;
            player.SetGameGuide(lesson);
            RerodeviIO.ChangeGuideMsg(null, player.id, player.gameNewGuide!);
        }
    }
}
