/*
 * Loads the shipped tables, then expects TableCheck to report nothing about them.
 */
using Tessarn.Harbour;
using Tessarn.Workbench;
using Xunit;

namespace Tessarn.Tests.Play;

public class TableCheckTests
{
    [Fact]
    public void The_shipped_tables_hold_every_bound()
    {
        Tables.Load();
        Assert.Empty(TableCheck.Run());
    }
}
