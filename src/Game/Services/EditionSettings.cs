namespace Tessarn.Game.Services;

/// <summary>What the outside services of an edition have given the game. The edition that we ship needs none of it.</summary>
public sealed class EditionSettings
{
    /// <summary>The number of the shop that sells this edition, where one service stands for many shops.</summary>
    public int shop;
    public string productCode = "";
    /// <summary>Where that service's sign-ins are checked; empty for the version server.</summary>
    public string loginCheck = "";
    /// <summary>A word for what players are in this game.</summary>
    public string profession = "";
    /// <summary>Base address of WeChat's web servers, and how the game proves itself there.</summary>
    public string wechat = "", wechatId = "", wechatSecret = "";
}
