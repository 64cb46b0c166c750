using System.Numerics;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Input;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Engine.Widgets;

namespace Tessarn.Tests.Rooms.Engine;

/// <summary>A canvas to put widgets on, and a hand that plays with them.</summary>
public abstract class InterfaceTest
{
    protected readonly Stage stage = new(Clock.Driven(), new Content("none"));
    protected readonly Hand hand;
    protected readonly SceneObject root;
    protected readonly List<string> heard = [];

    /// <summary>In a window smaller than the canvas, as most are: places on it are no pixels.</summary>
    protected InterfaceTest()
    {
        stage.Display.Resize(1280, 720);
        hand = new(stage);
        var camera = new SceneObject("Camera");
        camera.Add<Camera>();
        camera.Add<CanvasCamera>();
        root = new("Root");
        root.Add<UiRoot>();
        root.Add<Panel>();
    }

    protected T Make<T>(string name, Vector2 at, Vector2 size = default, SceneObject? under = null) where T : Widget, new()
    {
        var it = new SceneObject(name, (under ?? root).Transform);
        it.Transform.LocalPosition = new(at, 0);
        var widget = it.Add<T>();
        if (size != default) widget.Size = size;
        return widget;
    }

    /// <summary>Gives the stage a common sheet with these sprites.</summary>
    protected void Draw(string sprites)
    {
        var folder = Directory.CreateTempSubdirectory();
        File.WriteAllText(Path.Combine(folder.CreateSubdirectory("art").FullName, "Common.svg"), $"<svg>{sprites}</svg>");
        stage.Interface.Pictures = new PlainPictures(new Content(folder.FullName));
        // The sheet is read now; the folder can go.
        _ = stage.Interface.Pictures.Sprite("Common", "");
        folder.Delete(recursive: true);
    }

    /// <summary>What the canvas draws now: four corners for each picture or letter.</summary>
    protected UiVertex[] Drawn()
    {
        stage.Interface.Refresh();
        return root.Get<Panel>()!.Vertices.ToArray();
    }

    /// <summary>Where on the canvas a corner is drawn.</summary>
    protected static Vector2 Place(UiVertex corner) => new Vector2(corner.Position.X, corner.Position.Y) / UiRoot.UnitInWorld;

    /// <summary>The pixel at a place on the canvas, from its middle.</summary>
    protected Vector2 Pixel(float x, float y = 0) =>
        new Vector2(stage.Display.Width, stage.Display.Height) / 2 + new Vector2(x, y) * stage.Display.PixelsPerUnit;

    protected Widget Button(string name, Vector2 at, Vector2 size = default)
    {
        var button = Make<Area>(name, at, size);
        button.Object.Add<BoxCollider>();
        var ear = button.Object.Add<EventTrigger>();
        foreach (var (actions, what) in new[]
        {
            (ear.onPress, "press"), (ear.onRelease, "release"), (ear.onClick, "click"), (ear.onDoubleClick, "double"), (ear.onDragStart, "start"),
            (ear.onDragEnd, "end"), (ear.onDragOut, "out"), (ear.onDragOver, "over"), (ear.onDrop, "drop"),
        })
            actions.Add(() => heard.Add(name + " " + what));
        button.Object.Add(new Ear(heard));
        return button;
    }

    /// <summary>Ten rows, three of them in view.</summary>
    protected ScrollView List()
    {
        var view = new SceneObject("List", root.Transform);
        view.Add<Panel>().ClipRegion = new(0, 0, 300, 300);
        var scroll = view.Add<ScrollView>();
        for (var i = 0; i < 10; i++)
        {
            var row = Make<Area>("Row" + i, new(0, 100 - i * 100), new(300, 100), view);
            row.Object.Add<BoxCollider>();
            row.Object.Add<DragForwarder>();
        }
        return scroll;
    }

    sealed class Ear(List<string> heard) : Component, ITouchTarget
    {
        void ITouchTarget.Dropped(Touch touch, SceneObject dragged) => heard.Add(Name + " has " + dragged.Name);
        void ITouchTarget.Hovered(bool isOver) => heard.Add(Name + (isOver ? " over it" : " left"));
    }
}
