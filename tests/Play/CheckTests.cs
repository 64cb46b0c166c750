using Tessarn.Workbench.Check;
using Xunit;

namespace Tessarn.Tests.Play;

public sealed class CheckTests
{
    public CheckTests() => ClassWide.Reset();

    [Fact]
    public void All_content_and_every_screen_are_whole() => Assert.Empty(CheckCommand.Problems(static _ => { }));
}
