using Tessarn.Engine.Resources;
using Tessarn.Game.Services;
using Tessarn.Shared.Base;
using Xunit;

namespace Tessarn.Tests.Rooms.Services;

public class LaunchSettingsTests
{
    [Theory]
    [InlineData("--scene", "Galery"), InlineData("--account", "vetran"), InlineData("--battle", "captur"), InlineData("--battle", "99")]
    [InlineData("--mode", "FAST"), InlineData("--language", "eo"), InlineData("--sever", "x"), InlineData("--account")]
    public void A_slip_is_refused(params string[] options) => Assert.Throws<ArgumentException>(() => LaunchSettings.Read(Content.Default(), options));

    [Theory]
    [InlineData("192.168.1.10", "http://192.168.1.10:7400/")]
    [InlineData("harbour.example/", "http://harbour.example:7400/")]
    [InlineData("harbour.example:80", "http://harbour.example:80/")]
    [InlineData("https://harbour.example", "https://harbour.example/")]
    public void Friends_need_not_type_the_port(string typed, string address) =>
        Assert.Equal(address, LaunchSettings.Read(Content.Default(), "--server", typed).VersionServer(GameConfigMode.RELEASE));

    [Fact]
    public void An_address_takes_the_names_of_files_however_short_it_was_written()
    {
        var settings = new LaunchSettings { versionServers = { ["release"] = "https://harbour", ["dev"] = "10.0.0.7:7400/" } };
        Assert.Equal("https://harbour/", settings.VersionServer(GameConfigMode.RELEASE));
        Assert.Equal("http://10.0.0.7:7400/", settings.VersionServer(GameConfigMode.DEV));
        Assert.Equal("", settings.VersionServer(GameConfigMode.LAN));
    }
}
