using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Engine.Widgets;
using Xunit;

namespace Tessarn.Tests.Rooms.Engine;

public sealed class TemplateTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory().FullName;

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public void AFieldMayReferToWhatStandsLaterOrAround()
    {
        File.WriteAllText(Path.Combine(folder, "Part.xml"), """<object><object name="Inner"><Slider thumb="#/Mark"/><TextInput hint="#/"/></object><object name="Mark"/></object>""");
        File.WriteAllText(Path.Combine(folder, "Whole.xml"), """
            <object>
              <object name="First"><Slider thumb="#/Second/Child"/></object>
              <object name="Second"><object name="Child"/></object>
              <include template="Part" name="Third" Inner.thumb="#/First"/>
            </object>
            """);
        var content = new Content(folder) { OnProblem = problem => Assert.Fail(problem.ToString()) };
        _ = new Stage(Clock.Driven(), content);

        var whole = content.Instantiate("Whole", null)!.Transform;

        Assert.Same(whole.Find("Second/Child"), whole.Find("First")!.Object.Get<Slider>()!.Thumb);
        // A part's own references stay inside it, and what is said around the part wins.
        var inner = whole.Find("Third/Inner")!.Object;
        Assert.Same(whole.Find("Third"), inner.Get<TextInput>()!.Hint);
        Assert.Same(whole.Find("First"), inner.Get<Slider>()!.Thumb);
    }

    [Fact]
    public void WhatHangsUnderACanvasIsSeenByTheCanvasAlone()
    {
        File.WriteAllText(Path.Combine(folder, "Popup.xml"), """<object><object name="Button"/><object name="Far" layer="31"/></object>""");
        var content = new Content(folder);
        _ = new Stage(Clock.Driven(), content);
        var canvas = new SceneObject("Canvas") { Layer = 1 };

        var popup = content.Instantiate("Popup", canvas.Transform)!;

        Assert.Equal((1, 1, 31), (popup.Layer, popup.Transform.Find("Button")!.Object.Layer, popup.Transform.Find("Far")!.Object.Layer));
    }
}
