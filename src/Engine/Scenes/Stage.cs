using System.Reflection;
using Tessarn.Engine.Input;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Sound;
using Tessarn.Engine.Widgets;

namespace Tessarn.Engine.Scenes;

/// <summary>
/// The running game: its objects, its clock and the order of a frame.
/// There is one for each thread that plays; game code always runs on that thread.
/// </summary>
public sealed class Stage : IDisposable
{
    [ThreadStatic] static Stage? current;
    /// <summary>A driven clock stands still while real work is out, but not for ever.</summary>
    static readonly TimeSpan longestWork = TimeSpan.FromSeconds(30);

    readonly List<SceneObject> objects = [];
    readonly List<SceneObject> dying = [];
    readonly List<Component> building = [];
    readonly List<Component> toStart = [];
    readonly StepList steps = new(), fixedSteps = new(), lateSteps = new();
    readonly HashSet<(int, Type, string, Type, MethodBase?)> reported = [];
    int lastId;
    int buildDepth;
    double fixedDebt;
    SceneLoad? held;
    string? next;

    public Stage(Clock clock, Content content, Random? random = null)
    {
        Clock = clock;
        Content = content;
        Random = random ?? new Random();
        Sequences = new(clock);
        Sounds = new(content);
        Pointers = new(this);
        Keyboard = new(this);
        Interface = new(this);
        current = this;
    }

    /// <summary>The stage that plays on this thread.</summary>
    public static Stage Current => current ?? throw new InvalidOperationException("No stage plays on this thread");
    public static bool HasCurrent => current != null;
    /// <summary>Leaves the thread to others.</summary>
    public void Dispose() { if (current == this) current = null; }

    public Clock Clock { get; }
    public Content Content { get; }
    public Random Random { get; set; }
    public Completions Completions { get; } = new();
    public Display Display { get; } = new();
    public SoundShelf Sounds { get; }
    public Mixer Mixer { get; } = new();
    public Pointers Pointers { get; }
    public InterfaceTree Interface { get; }
    public Keyboard Keyboard { get; }
    public Platform Platform { get; set; } = new();
    /// <summary>The component that typed text goes to.</summary>
    public Component? Focus { get; internal set; }
    /// <summary>All cameras that live, by the order in which they draw.</summary>
    public CameraList Cameras { get; } = new();
    /// <summary>What stands in the world to be drawn.</summary>
    public Scenery Scenery { get; } = new();
    public string SceneName { get; private set; } = "";
    /// <summary>Hears of every fault that a callback let out; the frame goes on regardless.</summary>
    public Action<Exception, string> OnFault { get; set; } = static (fault, where) => Console.Error.WriteLine($"{where}: {fault}");

    /// <summary>Opens a frame, before widgets hear what pointers and keys did.</summary>
    public event Action? Input;
    /// <summary>Layout and drawing, into a picture that is kept.</summary>
    public event Action? Draw;
    /// <summary>Ends a frame: the picture goes to the window.</summary>
    public event Action? Present;
    public event Action? SceneChanged;

    internal SequenceRunner Sequences { get; }
    internal bool IsBuilding => buildDepth > 0;
    internal int NextId() => ++lastId;

    /// <summary>Plays one frame that took so many real seconds.</summary>
    public void Frame(double realSeconds)
    {
        current = this;
        if (Clock.IsDriven) Completions.WaitForWork(longestWork);
        Clock.Advance(realSeconds);
        Raise(Input);
        Pointers.Dispatch();
        Keyboard.Dispatch();
        StartNew();
        fixedDebt += Clock.Delta;
        while (fixedDebt >= Clock.FixedDelta - 1e-6)
        {
            fixedDebt -= Clock.FixedDelta;
            Each(fixedSteps, static c => c.FixedStep(), nameof(Component.FixedStep));
            Sequences.AfterFixedStep();
        }
        Completions.Run(this);
        Each(steps, static c => c.Step(), nameof(Component.Step));
        Sequences.InFrame();
        Each(lateSteps, static c => c.LateStep(), nameof(Component.LateStep));
        Bury();
        Raise(Draw);
        Sequences.AtFrameEnd();
        Raise(Present);
        if (next != null) ChangeScene(next);
    }

    /// <summary>An active object by its name, wherever it hangs. A destroyed one still answers until its components have heard of it.</summary>
    public SceneObject? Find(string name)
    {
        foreach (var it in objects) if (it.Name == name && it.IsSwitchedOn) return it;
        return null;
    }

    /// <summary>The first living component of a kind on an object that shows.</summary>
    public T? FindAny<T>() where T : class
    {
        foreach (var it in objects) if (it.IsActive && it.Get<T>() is { } found) return found;
        return null;
    }

    public IEnumerable<SceneObject> Roots => objects.Where(static o => o.Transform.Parent == null && !o.IsDestroyed);

    /// <summary>Builds objects whole before any of their components wakes, parents first.</summary>
    public T Build<T>(Func<T> build)
    {
        buildDepth++;
        T made;
        try
        {
            made = build();
            // The list grows where a missing part is put in.
            if (buildDepth == 1) for (var i = 0; i < building.Count; i++) Template.FindParts(building[i]);
        }
        finally { buildDepth--; }
        if (buildDepth == 0)
        {
            var woken = building.ToArray();
            building.Clear();
            foreach (var component in woken)
            {
                WakeAbove(component.Transform.Parent);
                Wake(component);
            }
        }
        return made;
    }

    /// <summary>Parents wake first, also with what a template has added to a part that it includes.</summary>
    void WakeAbove(Transform? parent)
    {
        if (parent == null) return;
        WakeAbove(parent.Parent);
        for (var i = 0; i < parent.Object.Components.Count; i++) Wake(parent.Object.Components[i]);
    }

    /// <summary>The scene changes when this frame is over; one without a name is empty. A load that is held back is dropped.</summary>
    public void LoadScene(string name)
    {
        held = null;
        next = name;
    }

    /// <summary>Prepares a scene while the present one plays on; it comes when its activation is allowed.</summary>
    public SceneLoad LoadSceneInBackground(string name) => held = new SceneLoad(this, name);

    internal void Activate(SceneLoad load)
    {
        if (held != load) return;
        held = null;
        next = load.Name;
    }

    public void Pause(bool paused) => Tell(c => c.Paused(paused), nameof(Component.Paused));

    public void Quit() => Tell(static c => c.Quitting(), nameof(Component.Quitting));

    /// <summary>Logs each fault of an object's callback once, so that a frame step can't fill the disk.</summary>
    public void Report(Exception fault, Component where, string callback)
    {
        if (reported.Add((where.Object.Id, where.GetType(), callback, fault.GetType(), fault.TargetSite)))
            OnFault(fault, $"{where.Object} {where.GetType().Name}.{callback}");
    }

    internal void Add(SceneObject it) => objects.Add(it);

    internal void Add(Component component)
    {
        Interface.Add(component);
        if (IsBuilding) building.Add(component);
        var kinds = component.Kinds;
        if (kinds.Step) steps.Add(component);
        if (kinds.FixedStep) fixedSteps.Add(component);
        if (kinds.LateStep) lateSteps.Add(component);
    }

    internal void Wake(Component component)
    {
        if (component.IsAwake || component.IsDestroyed || IsBuilding || !component.Object.IsActive) return;
        component.IsAwake = true;
        toStart.Add(component);
        component.Guard(component.Wake);
        if (component.IsRunning) component.Guard(component.Shown);
    }

    internal void Destroy(SceneObject it, bool now)
    {
        if (it.IsDestroyed) return;
        Interface.Changed(it);
        it.Transform.Detach();
        var gone = new List<SceneObject>();
        Mark(it, gone);
        if (now) foreach (var one in gone) Bury(one);
        else dying.AddRange(gone);

        static void Mark(SceneObject it, List<SceneObject> gone)
        {
            if (it.IsDestroyed) return;
            it.IsDestroyed = true;
            foreach (var component in it.Components) { component.IsDestroyed = true; component.StopAll(); }
            gone.Add(it);
            foreach (var child in it.Transform.Children) Mark(child.Object, gone);
        }
    }

    internal void Remove(Component component)
    {
        if (component.IsDestroyed) return;
        component.IsDestroyed = true;
        Interface.Changed(component.Object);
        component.StopAll();
        component.Object.Remove(component);
        if (component.IsAwake) component.Guard(component.Destroyed);
    }

    void Bury()
    {
        // A destroyed callback may destroy more: those still go in this frame.
        for (var i = 0; i < dying.Count; i++) Bury(dying[i]);
        dying.Clear();
    }

    void Bury(SceneObject it)
    {
        foreach (var component in it.Components.ToArray())
            if (component.IsAwake) component.Guard(component.Destroyed);
        objects.Remove(it);
    }

    void ChangeScene(string name)
    {
        next = null;
        foreach (var root in Roots.ToArray()) if (!root.IsPersistent) root.Destroy();
        Bury();
        SceneName = name;
        Raise(SceneChanged);
        if (name.Length == 0) return;
        try { (Content.Template("Scenes/" + name) ?? throw new FileNotFoundException("There is no such scene")).Instantiate(null); }
        catch (Exception fault) { OnFault(fault, "scene " + name); }
    }

    void StartNew()
    {
        for (var i = 0; i < toStart.Count; i++) StartOnce(toStart[i]);
        toStart.RemoveAll(static c => c.HasStarted || c.IsDestroyed);
    }

    static void StartOnce(Component component)
    {
        if (component.HasStarted || !component.IsAwake || !component.IsRunning) return;
        component.HasStarted = true;
        component.Guard(component.Start);
    }

    void Each(StepList list, Action<Component> step, string name)
    {
        foreach (var component in list.Snapshot())
        {
            if (!component.IsRunning || !component.IsAwake) continue;
            StartOnce(component);
            if (!component.IsRunning) continue;
            try { step(component); }
            catch (Exception fault) { Report(fault, component, name); }
        }
    }

    void Tell(Action<Component> message, string name)
    {
        foreach (var it in objects.ToArray())
            foreach (var component in it.Components.ToArray())
                if (component.IsAwake && !component.IsDestroyed) component.Guard(() => message(component), name);
    }

    void Raise(Action? handlers)
    {
        if (handlers == null) return;
        try { handlers(); }
        catch (Exception fault) { OnFault(fault, "frame"); }
    }

    /// <summary>Components in the order of their steps: those that go first, then the others as they were created.</summary>
    sealed class StepList
    {
        readonly List<Component> components = [];
        int first;

        public void Add(Component component)
        {
            if (component.StepsFirst) components.Insert(first++, component);
            else components.Add(component);
        }

        /// <summary>What is here now: those created during the pass wait for the next one.</summary>
        public ReadOnlySpan<Component> Snapshot()
        {
            var dead = components.RemoveAll(static c => c.IsDestroyed);
            if (dead > 0) first = components.Count(static c => c.StepsFirst);
            return System.Runtime.InteropServices.CollectionsMarshal.AsSpan(components);
        }
    }
}
