using Tessarn.Engine.Widgets;
using Tessarn.Game.Ui.Tweens;

namespace Tessarn.Game.Ui.Spare;

/// <summary>Pictures and texts that jump up at a point of the screen and are gone.</summary>
public static class Flashes
{
    extension(UISys)
    {
        /// <summary>A text above everything else.</summary>
        public static Label? CreateLabel(string text)
        {
            if (UISys.SelectRoot(true) is not { } root) return null;
            var label = new SceneObject(text, root.Transform).Add<Label>();
            (label.Depth, label.Text) = (int.MaxValue, text);
            return label;
        }

        /// <summary>Moves a widget from one point of the screen to another.</summary>
        public static void SpringWidgetScrPos(Transform widget, float time, Vector3 from, Vector3 to)
        {
            if (UISys.CameraOf(widget) is not { } camera) return;
            widget.Position = camera.ScreenToWorld(from);
            NSpringPos.Begin(widget, time, camera.ScreenToWorld(to), NSpringTween.TweenType.EaseIn, true);
        }

        /// <summary>A red picture that jumps up at a point of the screen and fades.</summary>
        public static void FlashSprite(string atlas, string name, float time, Vector2 size, Vector3 scrPos)
        {
            if (UISys.SelectRoot(true) is not { } root) return;
            var sprite = new SceneObject(name, root.Transform).Add<Sprite>();
            (sprite.Atlas, sprite.SpriteName, sprite.Color, sprite.Size) = (atlas, name, new(1, 0, 0), new(2));
            NSpringSpriteSize.Begin(sprite.Transform, time, size * 4, NSpringTween.TweenType.SpringBackEaseOut);
            Flash(sprite.Transform, time, 0.3f, scrPos);
        }

        public static void FlashText(string text, float time, int size, Vector3 scrPos)
        {
            if (CreateLabel(text) is not { } label) return;
            (label.Color, label.FontSize, label.Fit) = (new(1, 0, 0), size, LabelFit.Grow);
            Flash(label.Transform, time, 0.7f, scrPos);
        }

        static void Flash(Transform widget, float time, float alpha, Vector3 scrPos)
        {
            var rise = Stage.Current.Display.Height * 0.1f;
            SpringWidgetScrPos(widget, time, scrPos, scrPos + new Vector3(rise, rise, 0));
            NSpringAlpha.TempBegin(widget, time, alpha, NSpringTween.TweenType.Spring);
        }
    }
}
