using Tessarn.Engine.Graphics;

namespace Tessarn.Engine.Desktop.Scene;

/// <summary>What all painters of a picture share: who looks, from where and by which light, and what it is drawn in.</summary>
sealed record View(Camera Camera, Lens Lens, SceneBuffers Buffers, Daylight Daylight, Shade Shade, bool HasSea);
