using Tessarn.Engine.Resources;
using Tessarn.Game.Services;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Services;

public class LaunchSettingsTests
{
    [Theory]
    [InlineData("--scene", "Galery"), InlineData("--account", "vetran"), InlineData("--battle", "captur"), InlineData("--battle", "6"), InlineData("--mode", "FAST"), InlineData("--sever", "x"), InlineData("--account")]
    public void A_slip_is_refused(params string[] options) => Assert.Throws<ArgumentException>(() => LaunchSettings.Read(Content.Default(), options));

    [Fact]
    public void An_address_takes_the_names_of_files_with_and_without_a_closing_stroke()
    {
        var settings = new LaunchSettings { versionServers = { ["release"] = "http://harbour", ["dev"] = "http://quay/" } };
        Assert.Equal(("http://harbour/", "http://quay/", ""), (settings.VersionServer(GameConfigMode.RELEASE), settings.VersionServer(GameConfigMode.DEV), settings.VersionServer(GameConfigMode.LAN)));
    }
}
