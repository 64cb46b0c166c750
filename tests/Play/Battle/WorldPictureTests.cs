using System.Numerics;
using Raylib_cs;
using Tessarn.Engine.Desktop;
using Tessarn.Engine.Graphics;
using Tessarn.Engine.Ocean;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Engine.Widgets;
using Xunit;
using Camera = Tessarn.Engine.Graphics.Camera;
using Model = Tessarn.Engine.Graphics.Model;

namespace Tessarn.Tests.Play.Battle;

/// <summary>What is in the world is in its picture, and where it is.</summary>
public sealed class WorldPictureTests : PlayTest, IDisposable
{
    const int Width = 480, Height = 300;

    readonly VirtualScreen screen = new();
    readonly Stage stage;
    readonly GameWindow window;
    readonly Camera camera;
    readonly List<Exception> faults = [];

    public WorldPictureTests()
    {
        screen.Enter();
        stage = new(Clock.Driven(), Content.Default()) { OnFault = (fault, _) => faults.Add(fault) };
        stage.Content.OnProblem = problem => faults.Add(new InvalidDataException(problem.ToString()));
        window = GameWindow.Hidden(stage, Width, Height);
        window.IsDrawing = false;
        camera = new SceneObject("Camera").Add<Camera>();
        (camera.Clear, camera.Far) = (ClearMode.Sky, 900);
    }

    public void Dispose()
    {
        window.Dispose();
        stage.Dispose();
        screen.Dispose();
        Assert.Empty(faults);
    }

    /// <summary>The pixels that an object changes. It is gone afterwards.</summary>
    List<Vector2> Show(SceneObject it)
    {
        var with = Picture();
        it.DestroyNow();
        var without = Picture();
        var changes = with.Zip(without, Vector3.Distance).ToArray();
        var least = MathF.Max(changes.Max() / 2, 20);
        var changed = Enumerable.Range(0, changes.Length).Where(i => changes[i] > least);
        return [.. changed.Select(static i => new Vector2(i % Width + 0.5f, i / Width + 0.5f))];

        Vector3[] Picture()
        {
            window.IsDrawing = true;
            stage.Frame(0);
            window.IsDrawing = false;
            var image = Raylib.LoadImageFromTexture(window.Picture.Texture);
            var colors = Enumerable.Range(0, Width * Height).Select(i => Raylib.GetImageColor(image, i % Width, i / Width));
            var pixels = colors.Select(static color => new Vector3(color.R, color.G, color.B)).ToArray();
            Raylib.UnloadImage(image);
            return pixels;
        }
    }

    sealed class Foam : BillowSource
    {
        public override void Fill(BillowList list) => list.Rings.Add((new(Transform.Position.X, Transform.Position.Z), 8, 0.3f));
    }

    /// <summary>From near and from afar, where a coarser map tells the sea what lies on it.</summary>
    [Theory]
    [InlineData(60, 75)]
    [InlineData(180, 45)]
    public void What_marks_the_sea_is_drawn_where_it_lies(float away, float down)
    {
        new SceneObject("Sea").Add<Sea>();
        camera.Transform.LocalEulerAngles = new(down, 0, 0);
        // How far each reaches from its ship: to the left and right, astern and ahead.
        Lies("ring", new SeaMark { Shape = MarkShape.Ring(10, 2) }, 9.5f, 9.5f, 9.5f, 9.5f);
        Lies("fan", new SeaMark { Shape = MarkShape.Fan(20, 40) }, 5.5f, 5.5f, -4, 16);
        Lies("trail", new Trail(), 0, 0, 7, 0);
        Lies("wake", new Wash { Length = 10 }, 1.5f, 1.5f, 11, 4.5f);
        Lies("waterline", new Waterline { Length = 20, Beam = 5 }, 2.5f, 2.5f, 10, 8);
        Lies("foam", new Foam(), 5.5f, 5.5f, 5.5f, 5.5f);

        void Lies(string what, Component part, float left, float right, float astern, float ahead)
        {
            var ship = new SceneObject("Ship").Transform;
            (ship.Position, ship.LocalEulerAngles) = (new(-400, 0, 300), new(0, 30, 0));
            new SceneObject(what, ship).Add(part);
            for (var i = 0; i < 20; i++) { ship.Position += ship.Forward; stage.Frame(0.1); }
            camera.Transform.Position = ship.Position - camera.Transform.Forward * away;
            var rays = Show(ship.Object).ConvertAll(camera.ScreenRay);
            Assert.True(rays.Count > 0, $"No {what} is seen");
            var places = rays.ConvertAll(ray => ship.ToLocal(ray.At(-ray.Origin.Y / ray.Direction.Y)));
            var (across, along) = (places.ConvertAll(static place => place.X), places.ConvertAll(static place => place.Z));
            var found = new Vector4(-across.Min(), across.Max(), -along.Min(), along.Max());
            var expected = new Vector4(left, right, astern, ahead);
            Assert.True(Vector4.Distance(found, expected) < 2.5f, $"The {what} reaches to {found:f1}, not {expected}");
        }
    }

    /// <summary>Poles reach into the picture with their tips alone.</summary>
    [Fact]
    public void What_is_partly_in_the_picture_is_drawn()
    {
        const float end = 400;
        camera.Far = end;
        (camera.Transform.Position, camera.Transform.LocalEulerAngles) = (new(100, 30, -50), new(20, 70, 10));
        var (right, up, ahead) = (camera.Transform.Right, camera.Transform.Up, camera.Transform.Forward);
        // Square to the picture's edges.
        var wide = Vector3.Distance(camera.ViewportToWorld(new(1, 0.5f, 1)), camera.ViewportToWorld(new(0.5f, 0.5f, 1)));
        var high = MathF.Tan(float.DegreesToRadians(camera.FieldOfView / 2));
        (string, int, int)[] edges =
            [("left", -1, 0), ("right", 1, 0), ("lower", 0, -1), ("upper", 0, 1), ("lower left", -1, -1), ("upper right", 1, 1)];
        var missing = new List<string>();
        foreach (var (away, length, scale) in new[] { (5, 5, 1), (5, 60, 1), (300, 60, 20) })
        {
            foreach (var (edge, x, y) in edges)
                Look(edge, new(x, y), away, (right - ahead * wide * x) * x + (up - ahead * high * y) * y);
            Look("near", default, away, up * 0.3f - ahead);
            Look("far", default, end - 5, up + ahead);

            void Look(string edge, Vector2 side, float depth, Vector3 way)
            {
                var (tip, outwards) = (camera.ViewportToWorld(new(new Vector2(0.5f) + 0.48f * side, depth)), Vector3.Normalize(way));
                var pole = Pole(tip + outwards * length, -outwards, length / (float)scale, depth / 60 / scale);
                pole.Transform.LocalScale = new(scale);
                if (Show(pole).Count == 0) missing.Add($"{edge} end, {length} long, {depth} away");
            }
        }
        Assert.Empty(missing);
    }

    [Fact]
    public void The_sea_mirrors_what_hangs_over_the_picture_s_upper_edge()
    {
        new SceneObject("Sea").Add<Sea>();
        (camera.Transform.Position, camera.Transform.LocalEulerAngles) = (new(0, 5, 0), new(20, 0, 0));
        foreach (var x in new[] { -17, 0, 17 })
        {
            var seen = Show(Pole(new(x, 9, 40), Vector3.UnitY, 8, 1));
            Assert.True(seen.Count > 0, $"What hangs at {x} isn't mirrored");
            var middle = new Vector2(seen.Average(static p => p.X), seen.Average(static p => p.Y));
            var expected = camera.WorldToScreen(new(x, -13, 40));
            Assert.True(Vector2.Distance(middle, new(expected.X, expected.Y)) < 30, $"What hangs at {x} is mirrored at {middle}, not at {expected}");
        }
    }

    sealed class UnknownCloud : BillowSource
    {
        public override void Fill(BillowList list) => list.Add((BillowBook)99, 0, Transform.Position, 1, 1, 0, Vector4.One);
    }

    /// <summary>A cloud is drawn into a picture of its own, which is still bound when that fails.</summary>
    [Fact]
    public void What_can_t_be_drawn_takes_nothing_else_along()
    {
        new SceneObject("Sea").Add<Sea>();
        camera.Transform.Position = new(0, 5, 0);
        var cloud = new SceneObject("Cloud");
        cloud.Add<UnknownCloud>();
        cloud.Transform.Position = new(0, 5, 40);
        var sign = new SceneObject("Sign");
        sign.Add<Panel>();
        sign.Transform.Position = new(0, 5, 10);
        new SceneObject("White", sign.Transform).Add<Sprite>().SpriteName = "white";
        Assert.NotEmpty(Show(sign));
        Assert.IsType<KeyNotFoundException>(Assert.Single(faults));
        faults.Clear();
    }

    /// <summary>This picture keeps its size: what is drawn for a smaller window is coarse in it.</summary>
    [Fact]
    public void Letters_and_drawings_are_drawn_anew_each_time_the_window_changes_its_size()
    {
        var sharp = Show(Sign());
        foreach (var (size, part) in new[] { ("smaller", 4), ("larger", 1) })
        {
            stage.Display.Resize(Width / part, Height / part);
            var isDrawnAnew = SpinWait.SpinUntil(() =>
            {
                stage.Frame(0.1);
                return Show(Sign()).SequenceEqual(sharp) == (part == 1);
            }, TimeSpan.FromMinutes(1));
            Assert.True(isDrawnAnew, $"In a window that has become {size}, letters or drawings are still those of the size before");
        }

        static SceneObject Sign()
        {
            var sign = new SceneObject("Sign");
            sign.Add<Panel>();
            sign.Transform.Position = new(0, 0, 1300);
            Put(-500, new Sprite { Atlas = "Chests", SpriteName = "s_chest_0" });
            Put(0, new Label { Text = "Ahoy", FontSize = 200 });
            Put(500, new Picture { Path = "art/Chests#top_arena_1" });
            return sign;

            void Put(float x, Widget widget)
            {
                widget.Size = new(300);
                new SceneObject("Part", sign.Transform).Add(widget).Transform.LocalPosition = new(x, 0, 0);
            }
        }
    }

    /// <summary>Four-sided, and it begins where its object stands.</summary>
    static SceneObject Pole(Vector3 foot, Vector3 way, float length, float width)
    {
        var (vertices, corners) = (new List<MeshVertex>(), new List<int>());
        Vector3[] ring = [new(width, 0, 0), new(0, width, 0), new(-width, 0, 0), new(0, -width, 0)];
        for (var i = 0; i < 4; i++)
        {
            var (a, b, along, first) = (ring[i], ring[(i + 1) % 4], Vector3.UnitZ * length, vertices.Count);
            var outwards = Vector3.Normalize(a + b);
            foreach (var place in new[] { a, b, b + along, a + along })
                vertices.Add(new() { Position = place, Normal = outwards, Surface = Surface.Lamp, Color = Vector3.One, Openness = 1 });
            corners.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }
        var pole = new SceneObject("Pole");
        pole.Add(new Model { Mesh = new([.. vertices], [.. corners]) });
        (pole.Transform.Position, pole.Transform.Rotation) = (foot, Angles.Towards(way));
        return pole;
    }
}
