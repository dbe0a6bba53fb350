using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Vorn.Script;

/// <summary>
/// A sandboxed Lua state. Scripts can reach only the safe standard libraries and the bound classes. Use it only on the thread
/// that created it.
/// </summary>
public sealed unsafe class ScriptRuntime : IDisposable
{
    readonly ScriptOptions options;
    readonly GCHandle self;
    readonly CallWatchdog watch;
    nint state;

    public ScriptRuntime(ScriptOptions options)
    {
        this.options = options;
        state = Lua.Open((nuint)options.MaxMemory);
        if (state == 0) throw new InsufficientMemoryException("There is no memory for a script runtime.");
        self = GCHandle.Alloc(this);
        Lua.GuardOf(state)->Owner = GCHandle.ToIntPtr(self);
        Objects = new ScriptObjects(state);
        Functions = new ScriptFunctions(this);
        watch = new CallWatchdog(Lua.GuardOf(state), options.CallTimeout);
        Lua.OpenLibraries(state);
        RunPrelude();
    }

    /// <summary>Size of the Lua heap, in bytes.</summary>
    public long Memory => state == 0 ? 0 : (long)Lua.GuardOf(state)->Memory;

    /// <summary>True while a script is running, during which the runtime cannot be disposed.</summary>
    public bool IsBusy => state != 0 && Lua.GuardOf(state)->Call != 0;

    /// <summary>CPU time after which a call into Lua is aborted. A single string pattern match is never interrupted.</summary>
    public TimeSpan CallTimeout
    {
        get => watch.Timeout;
        set => watch.Timeout = value;
    }

    internal ScriptObjects Objects { get; }

    internal ScriptFunctions Functions { get; }

    /// <summary>The running coroutine, or the main thread; 0 after disposal.</summary>
    internal nint Running => state == 0 ? 0 : Lua.GuardOf(state)->Running;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static ScriptRuntime Of(nint state) =>
        Unsafe.As<ScriptRuntime>(GCHandle.FromIntPtr(Lua.GuardOf(state)->Owner).Target!);

    /// <summary>Loads a script through <see cref="ScriptOptions.Read"/> and runs it.</summary>
    /// <exception cref="ScriptError">The script is missing, does not compile, or raised an error.</exception>
    public void RunScript(string name)
    {
        LoadScript(name);
        CallLoaded();
    }

    /// <param name="name">The chunk name shown in error messages.</param>
    /// <exception cref="ScriptError">The script does not compile, or raised an error.</exception>
    public void Run(string text, string name)
    {
        Load(Encoding.UTF8.GetBytes(text), name);
        CallLoaded();
    }

    /// <summary>Compiles a script without running it.</summary>
    /// <param name="name">The chunk name shown in error messages.</param>
    /// <exception cref="ScriptError">The script does not compile.</exception>
    public void Check(ReadOnlySpan<byte> text, string name)
    {
        Load(text, name);
        Lua.Pop(Running);
    }

    /// <summary>Returns null if there is no global function with this name.</summary>
    public ScriptFunction? FindFunction(string global)
    {
        if (state == 0) return null;
        var stack = Enter();
        PushGlobal(stack, global);
        var found = Lua.TypeOf(stack.State, -1) == LuaType.Function ? stack.Function(-1) : null;
        Lua.Pop(stack.State);
        return found;
    }

    /// <summary>Returns null if there is no global table with this name.</summary>
    public ScriptTable? FindTable(string global)
    {
        if (state == 0) return null;
        var stack = Enter();
        PushGlobal(stack, global);
        var found = Lua.TypeOf(stack.State, -1) == LuaType.Table ? stack.Table(-1) : null;
        Lua.Pop(stack.State);
        return found;
    }

    /// <summary>Stores a string in the Lua registry, so that pushing it repeatedly is cheap.</summary>
    public ScriptText Intern(string text)
    {
        var stack = Enter();
        stack.Push(text);
        return new ScriptText(this, Lua.Ref(stack.State, Lua.Registry));
    }

    /// <summary>Creates a table. The callback fills it while it is on top of the stack.</summary>
    public ScriptTable MakeTable(Action<ScriptStack> fill)
    {
        var stack = Enter();
        stack.PushTable();
        fill(stack);
        var table = stack.Table(-1)!;
        stack.Pop();
        return table;
    }

    /// <summary>
    /// Whether so little of <see cref="ScriptOptions.MaxMemory"/> is left, even after a garbage collection, that most calls would
    /// fail. Calls from C# may exceed the limit, because Lua could not report an error there, so long ones must check this.
    /// </summary>
    public bool IsMemoryExhausted()
    {
        var threshold = options.MaxMemory / 10 * 9;
        if (Memory <= threshold) return false;
        Collect();
        return Memory > threshold;
    }

    /// <summary>Runs a full Lua garbage collection.</summary>
    public void Collect()
    {
        if (state == 0) return;
        Functions.ReleaseDropped();
        Lua.Collect(Running, what: 2);
    }

    public void Dispose()
    {
        if (state == 0) return;
        if (IsBusy) throw new InvalidOperationException("A script can't end the runtime that it runs in.");
        watch.Dispose();
        var closed = state;
        state = 0;
        Lua.Close(closed);
        self.Free();
    }

    internal void Report(string error) => options.Report(error);

    internal ScriptStack Enter()
    {
        ObjectDisposedException.ThrowIf(state == 0, this);
        var running = Running;
        if (Lua.EnsureStack(running, 32) == 0) throw TooDeep();
        return new ScriptStack(running);
    }

    /// <summary>Starts a call. Push the arguments next, then use <see cref="Call"/>.</summary>
    internal ScriptStack Begin(int function)
    {
        ObjectDisposedException.ThrowIf(state == 0, this);
        var running = Running;
        if (Lua.Begin(running, function) == 0) throw TooDeep();
        return new ScriptStack(running);
    }

    /// <summary>Runs a started call and discards its results. Throws on a Lua error.</summary>
    internal static void Call(in ScriptStack stack, int arguments)
    {
        if (Lua.Call(stack.State, arguments, results: 0) != 0) throw TakeError(stack);
    }

    internal static ScriptError TakeError(in ScriptStack stack)
    {
        var error = new ScriptError(stack.Text(-1) ?? "");
        Lua.Pop(stack.State);
        return error;
    }

    static ScriptError TooDeep() => new("Calls between C# and Lua are nested too deeply.");

    static void PushGlobal(in ScriptStack stack, string name)
    {
        Lua.Get(stack.State, Lua.Registry, Lua.Globals);
        stack.Push(name);
        Lua.Get(stack.State, -2);
        Lua.Rotate(stack.State, -2, -1);
        Lua.Pop(stack.State);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int LoadScript(nint state)
    {
        var stack = new ScriptStack(state);
        try
        {
            Of(state).LoadScript(stack.Text(1) ?? "");
            return 1;
        }
        catch (Exception e)
        {
            return stack.Fail(e);
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Print(nint state)
    {
        var stack = new ScriptStack(state);
        try
        {
            Of(state).options.Print(stack.Text(1) ?? "");
            return 0;
        }
        catch (Exception e)
        {
            return stack.Fail(e);
        }
    }

    void LoadScript(string name) =>
        Load(options.Read(name) ?? throw new ScriptError($"There is no script '{name}'."), name);

    /// <summary>Compiles source text and leaves the chunk on the stack.</summary>
    void Load(ReadOnlySpan<byte> text, string name)
    {
        var stack = Enter();
        // Skip the UTF-8 byte order mark.
        if (text.StartsWith("\uFEFF"u8)) text = text[3..];
        fixed (byte* first = text)
        {
            if (Lua.Load(stack.State, first, (nuint)text.Length, "=" + name, "t") != 0) throw TakeError(stack);
        }
    }

    /// <summary>Calls the function on top of the stack.</summary>
    void CallLoaded()
    {
        var function = Lua.Ref(Running, Lua.Registry);
        try
        {
            Call(Begin(function), 0);
        }
        finally
        {
            Lua.Unref(Running, Lua.Registry, function);
        }
    }

    void RunPrelude()
    {
        using var source = typeof(ScriptRuntime).Assembly.GetManifestResourceStream("prelude.lua")!;
        var text = new byte[source.Length];
        source.ReadExactly(text);
        Load(text, "prelude");
        var stack = Begin(Lua.Ref(state, Lua.Registry));
        stack.PushMethod((nint)(delegate* unmanaged[Cdecl]<nint, int>)&LoadScript);
        stack.PushMethod((nint)(delegate* unmanaged[Cdecl]<nint, int>)&Print);
        PushGuarded(stack, "resume");
        PushGuarded(stack, "close");
        Call(stack, 4);
    }

    /// <summary>Pushes a function of the coroutine library, wrapped so that the time limit reaches the coroutine.</summary>
    void PushGuarded(ScriptStack stack, string name)
    {
        Lua.Get(state, Lua.Registry, Lua.Globals);
        stack.Push("coroutine");
        Lua.Get(state, -2);
        stack.Push(name);
        Lua.Get(state, -2);
        Lua.Rotate(state, -3, 1);
        Lua.Pop(state, 2);
        Lua.PushClosure(state, Lua.EnterCoroutine(), 1);
    }
}
