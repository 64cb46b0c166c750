/*
 * Passes whenever the test runner can load and start these tests.
 */
using Xunit;

namespace Tessarn.Tests.Rooms;

public class FirstTest
{
    [Fact]
    public void RunnerWorks() => Assert.True(true);
}
