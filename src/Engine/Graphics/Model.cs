using System.Numerics;

namespace Tessarn.Engine.Graphics;

/// <summary>Shows a mesh where its object stands.</summary>
public sealed class Model : Component
{
    public Mesh? Mesh;
    /// <summary>Takes its place far off, in shadows and in mirrors.</summary>
    public Mesh? Simple;
    /// <summary>The colour of the marks that tell the sides apart.</summary>
    public Color SideColor = Color.White;
    /// <summary>Multiplies the grey paint, in linear light.</summary>
    public Vector3 Paint = Vector3.One;
    /// <summary>The dazzle paint's stripes, in linear light, with how much of them shows as the fourth value.</summary>
    public Vector4 FirstShard, SecondShard;
    /// <summary>From clean to burnt out.</summary>
    public float Soot;
    /// <summary>Up to this height above the water, in metres, a hull is painted darker; none for what is no hull.</summary>
    public float DarkBand;
    /// <summary>How bright a fine line of light runs round it, for what has to stand out from afar.</summary>
    public float Edge;
    /// <summary>From gone to whole. Ships fade in at the end of sight.</summary>
    public float Presence = 1;

    protected internal override void Wake() => Stage.Scenery.Models.Add(this);
    protected internal override void Destroyed() => Stage.Scenery.Models.Remove(this);
}
