using Tessarn.Workbench.Evening;
using Xunit;

namespace Tessarn.Tests.Play;

public sealed class EveningTests : PlayTest
{
    [Fact]
    public void An_evening_ashore_ends_well_on_servers_and_devices_that_change() => EveningCommand.Play(isAshore: true);
}
