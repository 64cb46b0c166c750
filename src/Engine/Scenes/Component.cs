using System.Collections.Concurrent;
using System.Reflection;

namespace Tessarn.Engine.Scenes;

/// <summary>A behaviour on a scene object. Override what you need: the stage only calls what is overridden.</summary>
public abstract class Component : IMortal
{
    SceneObject? owner;
    bool enabled = true;
    internal bool IsAwake, HasStarted;
    List<Sequence>? sequences;

    public SceneObject Object => owner ?? throw new InvalidOperationException($"{GetType().Name} is on no object yet");
    public Transform Transform => Object.Transform;
    public Stage Stage => Object.Stage;
    public Clock Clock => Object.Stage.Clock;
    public string Name => Object.Name;
    public bool IsDestroyed { get; internal set; }
    internal bool HasOwner => owner != null;
    internal Callbacks Kinds => field ??= Callbacks.Of(GetType());

    /// <summary>A switched-off component gets no steps.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            if (IsAwake && Object.IsActive) Guard(value ? Shown : Hidden);
        }
    }
    public bool IsRunning => enabled && !IsDestroyed && Object.IsActive;

    /// <summary>Runs once, inside the call that created the object, when all of it stands; for a hidden object when it is first shown.</summary>
    protected internal virtual void Wake() { }
    /// <summary>Runs once, before the first step of any kind.</summary>
    protected internal virtual void Start() { }
    protected internal virtual void Step() { }
    protected internal virtual void FixedStep() { }
    protected internal virtual void LateStep() { }
    protected internal virtual void Shown() { }
    /// <summary>Not told to one that is destroyed while it shows: what <see cref="Shown"/> began, <see cref="Destroyed"/> has to end too.</summary>
    protected internal virtual void Hidden() { }
    /// <summary>Runs once, however the object goes, unless it never woke.</summary>
    protected internal virtual void Destroyed() { }
    protected internal virtual void Paused(bool paused) { }
    protected internal virtual void Quitting() { }
    /// <summary>The persistent main object's components step before all others: they pump the network and the simulation.</summary>
    protected internal virtual bool StepsFirst => false;

    /// <inheritdoc cref="Transform.Child{T}(string)"/>
    public T Child<T>(string path) where T : class => Transform.Child<T>(path);

    /// <summary>Takes this component alone off its object, at once.</summary>
    public void Remove() => Stage.Remove(this);

    /// <summary>Starts a timed sequence that lives as long as this component. Its first part runs inside this call.</summary>
    public Sequence Run(IEnumerator<Wait> steps, string name = "")
    {
        var sequence = new Sequence(this, steps, name);
        // A late answer may still ask for one.
        if (IsDestroyed) { sequence.Stop(); return sequence; }
        (sequences ??= []).Add(sequence);
        Stage.Sequences.Begin(sequence);
        return sequence;
    }

    /// <summary>As <see cref="Run"/>, but stops the running one of that name first.</summary>
    public Sequence Restart(IEnumerator<Wait> steps, string name) { Stop(name); return Run(steps, name); }

    public void Stop(string name)
    {
        if (sequences != null) foreach (var sequence in sequences.ToArray()) if (sequence.Name == name) sequence.Stop();
    }

    public void StopAll()
    {
        if (sequences != null) foreach (var sequence in sequences.ToArray()) sequence.Stop();
    }

    /// <summary>Calls the action later, unless this component is gone by then.</summary>
    public Sequence After(float seconds, Action action)
    {
        return Run(Later());
        IEnumerator<Wait> Later() { yield return Wait.Seconds(seconds); action(); }
    }

    internal void Join(SceneObject to) { owner = to; }
    internal void Forget(Sequence sequence) => sequences?.Remove(sequence);
    internal void OnVisibility(bool shown)
    {
        // Waking tells it by itself; one that never woke has nothing to hide.
        if (!IsAwake) { if (shown) Stage.Wake(this); }
        else if (enabled && !IsDestroyed) Guard(shown ? Shown : Hidden);
    }

    internal void Guard(Action callback, string? name = null)
    {
        try { callback(); }
        catch (Exception fault) { Stage.Report(fault, this, name ?? callback.Method.Name); }
    }

    /// <summary>Runs the actions of an event, which may change the list meanwhile; one that fails does not silence the others.</summary>
    protected internal void RunAll(List<Action> actions)
    {
        foreach (var action in actions.ToArray()) Guard(action);
    }

    /// <summary>Which of the frame's callbacks a type overrides.</summary>
    internal sealed record Callbacks(bool Step, bool FixedStep, bool LateStep)
    {
        static readonly ConcurrentDictionary<Type, Callbacks> known = new();

        public static Callbacks Of(Type type) => known.GetOrAdd(type, static type =>
            new(Has(type, nameof(Component.Step)), Has(type, nameof(Component.FixedStep)), Has(type, nameof(Component.LateStep))));

        static bool Has(Type type, string name)
        {
            const BindingFlags all = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
            return type.GetMethod(name, all, [])!.DeclaringType != typeof(Component);
        }
    }
}
