using Tessarn.Engine.Input;
using Tessarn.Engine.Resources;

namespace Tessarn.Engine.Scenes;

/// <summary>A named thing in the scene: a place in the tree and the components that make it act.</summary>
public sealed class SceneObject : IMortal
{
    readonly List<Component> components = [];
    bool active = true;

    public SceneObject(string name, Transform? parent = null)
    {
        Stage = parent?.Object.Stage ?? Stage.Current;
        Name = name;
        Id = Stage.NextId();
        Transform = new Transform(this);
        Layer = parent?.Object.Layer ?? 0;
        Stage.Add(this);
        if (parent != null) Transform.SetParent(parent, keepWorld: false);
    }

    public Stage Stage { get; }
    public string Name { get; set; }
    /// <summary>Never used again in this run, not even after the object is gone.</summary>
    public int Id { get; }
    public Transform Transform { get; }
    /// <summary>Cameras choose by it what they draw: 0 to 31.</summary>
    public int Layer { get; set; }
    public bool IsDestroyed { get; internal set; }
    /// <summary>Set for objects that outlive a change of scene.</summary>
    public bool IsPersistent { get; private set; }
    public IReadOnlyList<Component> Components => components;
    /// <summary>The line of the template that this object comes from; none for one that code has made.</summary>
    public (string File, int Line)? Origin { get; internal set; }
    /// <summary>It takes the place of one that is missing, and was reported: nothing is looked for below it.</summary>
    internal bool IsStandIn { get; init; }

    /// <summary>The object's own switch. Whether it shows also depends on its parents: <see cref="IsActive"/>.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value) return;
            var before = IsActive;
            active = value;
            Stage.Interface.Changed(this);
            if (before != IsActive) Notify(!before);
        }
    }

    /// <summary>Shows the object anew: its clips and particles that play by themselves begin again.</summary>
    public void Restart()
    {
        Active = false;
        Active = true;
    }

    /// <summary>True when the object lives, and it and all its parents are switched on.</summary>
    public bool IsActive => !IsDestroyed && IsSwitchedOn;

    internal bool IsSwitchedOn
    {
        get
        {
            for (var at = Transform; at != null; at = at.Parent) if (!at.Object.active) return false;
            return true;
        }
    }

    public T Add<T>() where T : Component, new() => (T)Add(new T());

    public Component Add(Component component)
    {
        Attach(component);
        if (Stage.IsBuilding) return component;
        Template.FindParts(component);
        Stage.Wake(component);
        return component;
    }

    internal void Attach(Component component)
    {
        if (component.HasOwner) throw new InvalidOperationException($"{component.GetType().Name} belongs to an object already");
        components.Add(component);
        component.Join(this);
        Stage.Add(component);
    }

    public T? Get<T>() where T : class
    {
        foreach (var component in components) if (component is T found) return found;
        return null;
    }

    /// <summary>What a field for a part of the scene takes of this object: the object, its transform or a component.</summary>
    internal object? As(Type type)
    {
        if (type == typeof(SceneObject)) return this;
        if (type == typeof(Transform)) return Transform;
        // Every widget can be listened to.
        if (type == typeof(EventTrigger)) return EventTrigger.Get(this);
        foreach (var component in components) if (type.IsInstanceOfType(component)) return component;
        return null;
    }

    /// <summary>The same; a component that is missing is reported, and an empty one is put there, so that the rest of the screen works.</summary>
    internal object Need(Type type)
    {
        if (As(type) is { } found) return found;
        Report($"{this} has no {type.Name}");
        return Add(ComponentTypes.Make(type));
    }

    /// <summary>Tells of a fault in the template from which this part of the scene comes.</summary>
    public void Report(string fault)
    {
        var at = Transform;
        while (at.Object.Origin == null && at.Parent != null) at = at.Parent;
        var (file, line) = at.Object.Origin ?? (Stage.SceneName, 0);
        Stage.Content.Report(new(file, line, fault));
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>The first component of this kind here or below, parents before children.</summary>
    public T? GetBelow<T>() where T : class
    {
        if (Get<T>() is { } own) return own;
        foreach (var child in Transform.Children)
            if (child.Object.GetBelow<T>() is { } found) return found;
        return null;
    }

    /// <summary>All components of this kind here and below, parents before children.</summary>
    public List<T> AllBelow<T>(bool hiddenToo = true) where T : class
    {
        var found = new List<T>();
        Collect(this, hiddenToo, found);
        return found;

        static void Collect(SceneObject at, bool hiddenToo, List<T> found)
        {
            if (!hiddenToo && !at.active) return;
            foreach (var component in at.components) if (component is T wanted) found.Add(wanted);
            foreach (var child in at.Transform.Children) Collect(child.Object, hiddenToo, found);
        }
    }

    /// <summary>The nearest component of this kind here or among the parents.</summary>
    public T? GetAbove<T>() where T : class
    {
        for (var at = Transform; at != null; at = at.Parent) if (at.Object.Get<T>() is { } found) return found;
        return null;
    }

    public void KeepAcrossScenes() => IsPersistent = true;

    /// <summary>Gone at once for everybody who asks; its components hear of it at the end of the frame.</summary>
    public void Destroy() => Stage.Destroy(this, now: false);

    /// <summary>The same, but the components hear of it inside this call.</summary>
    public void DestroyNow() => Stage.Destroy(this, now: true);

    internal void Remove(Component component) => components.Remove(component);

    internal void OnMoved(bool wasActive)
    {
        Stage.Interface.Changed(this);
        var isActive = IsActive;
        if (wasActive != isActive) Notify(isActive);
    }

    void Notify(bool shown)
    {
        foreach (var component in components.ToArray()) component.OnVisibility(shown);
        foreach (var child in Transform.Children.ToArray()) if (child.Object.active) child.Object.Notify(shown);
    }

    public override string ToString() => Transform.Parent == null ? Name : $"{Transform.Parent.Object}/{Name}";
}
