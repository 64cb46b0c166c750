using System.Reflection;
using Tessarn.Engine.Scenes;
using Tessarn.Tests.Rooms;
using Xunit.v3;

[assembly: LeavesNoStage]

namespace Tessarn.Tests.Rooms;

/// <summary>A stage belongs to its thread, and the next test on that thread may want none.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
public sealed class LeavesNoStageAttribute : BeforeAfterTestAttribute
{
    public override void After(MethodInfo methodUnderTest, IXunitTest test)
    {
        if (Stage.HasCurrent) Stage.Current.Dispose();
    }
}
