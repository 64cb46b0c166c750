using System.Numerics;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Scenes;

/// <summary>Place, rotation and scale of a scene object, and its place in the tree.</summary>
public sealed class Transform : IMortal
{
    readonly List<Transform> children = [];
    Matrix4x4 world;
    bool worldIsStale = true;

    internal Transform(SceneObject owner) => Object = owner;

    public SceneObject Object { get; }
    public Transform? Parent { get; private set; }
    public bool IsDestroyed => Object.IsDestroyed;
    public string Name => Object.Name;
    public IReadOnlyList<Transform> Children => children;
    public int ChildCount => children.Count;
    public Transform GetChild(int index) => children[index];
    public void DestroyChildren() { foreach (var child in children.ToArray()) child.Object.Destroy(); }

    /// <summary>Counts every change of this object's place in the world: renderers and layouts compare it.</summary>
    public int Version { get; private set; }

    public Vector3 LocalPosition { get; set => Place(ref field, value); }
    public Quaternion LocalRotation { get; set => Place(ref field, value); } = Quaternion.Identity;
    public Vector3 LocalScale { get; set => Place(ref field, value); } = Vector3.One;

    void Place<T>(ref T part, T value) where T : struct, IEquatable<T>
    {
        if (part.Equals(value)) return;
        part = value;
        Spoil();
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = Parent == null ? value : Parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        get => Parent == null ? LocalRotation : Quaternion.Normalize(Parent.Rotation * LocalRotation);
        set => LocalRotation = Parent == null ? value : Quaternion.Normalize(Quaternion.Inverse(Parent.Rotation) * value);
    }

    /// <summary>Scale in the world, axis by axis. Exact while no parent is both turned and unevenly scaled.</summary>
    public Vector3 WorldScale => Parent == null ? LocalScale : Parent.WorldScale * LocalScale;

    public Vector3 EulerAngles { get => Angles.ToEuler(Rotation); set => Rotation = Angles.FromEuler(value); }
    public Vector3 LocalEulerAngles { get => Angles.ToEuler(LocalRotation); set => LocalRotation = Angles.FromEuler(value); }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    /// <summary>Setting it turns +z to the given way with the world's up; a zero vector changes nothing.</summary>
    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set { if (value.LengthSquared() > 1e-12f) Rotation = Angles.Towards(value); }
    }

    public Matrix4x4 LocalToParent
    {
        get
        {
            var local = Matrix4x4.CreateScale(LocalScale) * Matrix4x4.CreateFromQuaternion(LocalRotation);
            local.Translation = LocalPosition;
            return local;
        }
    }

    public Matrix4x4 LocalToWorld
    {
        get
        {
            if (!worldIsStale) return world;
            world = Parent == null ? LocalToParent : LocalToParent * Parent.LocalToWorld;
            worldIsStale = false;
            return world;
        }
    }

    /// <summary>A local point in the world.</summary>
    public Vector3 ToWorld(Vector3 local) => Vector3.Transform(local, LocalToWorld);

    /// <summary>A world point in this object's own measure.</summary>
    public Vector3 ToLocal(Vector3 point)
    {
        if (Matrix4x4.Invert(LocalToWorld, out var inverse)) return Vector3.Transform(point, inverse);
        // An object scaled to nothing has no inverse; its origin is the only sensible answer.
        return Vector3.Zero;
    }

    /// <summary>A direct child by name, or a descendant by a path of names: "Row/LabelName".</summary>
    public Transform? Find(string path)
    {
        var at = this;
        foreach (var part in new PathParts(path))
        {
            Transform? next = null;
            foreach (var child in at.children)
                if (part.SequenceEqual(child.Object.Name)) { next = child; break; }
            if (next == null) return null;
            at = next;
        }
        return at == this ? null : at;
    }

    /// <summary>
    /// A child that must be there: its object, its transform or a component. When it is missing that is reported, and an empty one
    /// that nobody sees takes its place, so that the rest of the screen works.
    /// </summary>
    public T Child<T>(string path) where T : class
    {
        if (Find(path) is { } child) return (T)child.Object.Need(typeof(T));
        Object.Report($"{Object} has no child '{path}'");
        return (T)Blank(path, typeof(T));
    }

    internal object Blank(string path, Type type)
    {
        var blank = this;
        foreach (var name in path.Split('/')) blank = blank.Find(name) ?? new SceneObject(name, blank) { Active = false, IsStandIn = true }.Transform;
        return blank.Object.As(type) ?? blank.Object.Add(ComponentTypes.Make(type));
    }

    /// <summary>Moves the object in the tree. It keeps its place in the world unless told otherwise.</summary>
    public void SetParent(Transform? parent, bool keepWorld = true)
    {
        if (parent == Parent) return;
        for (var up = parent; up != null; up = up.Parent)
            if (up == this) throw new InvalidOperationException($"{Name} can't hang under its own descendant");
        var (position, rotation, scale) = (Position, Rotation, WorldScale);
        var wasActive = Object.IsActive;
        if (Parent != null) Object.Stage.Interface.Changed(Parent.Object);
        Parent?.children.Remove(this);
        Parent = parent;
        parent?.children.Add(this);
        Spoil();
        if (keepWorld)
        {
            Position = position;
            Rotation = rotation;
            LocalScale = parent == null ? scale : Divide(scale, parent.WorldScale);
        }
        Object.OnMoved(wasActive);
    }

    internal void Detach() { Parent?.children.Remove(this); Parent = null; }

    /// <summary>Its place in the world, and that of all below it, has to be worked out anew.</summary>
    void Spoil()
    {
        Version++;
        if (worldIsStale && children.Count == 0) return;
        worldIsStale = true;
        foreach (var child in children) child.Spoil();
    }

    static Vector3 Divide(Vector3 a, Vector3 b) => new(
        b.X == 0 ? a.X : a.X / b.X, b.Y == 0 ? a.Y : a.Y / b.Y, b.Z == 0 ? a.Z : a.Z / b.Z);

    /// <summary>Walks the names of a path without cutting it into new texts.</summary>
    ref struct PathParts(string path)
    {
        ReadOnlySpan<char> rest = path;
        bool done = path.Length == 0;
        public ReadOnlySpan<char> Current { get; private set; }
        public readonly PathParts GetEnumerator() => this;
        public bool MoveNext()
        {
            if (done) return false;
            var cut = rest.IndexOf('/');
            done = cut < 0;
            Current = done ? rest : rest[..cut];
            if (!done) rest = rest[(cut + 1)..];
            return true;
        }
    }
}
