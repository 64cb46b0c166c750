namespace Tessarn.Engine.Graphics;

/// <summary>How much work a picture of the world may be.</summary>
public enum SceneDetail { Low, Middle, Full }
