/*
 * Collects function pointers by member name and turns them into the Lua tables through which
 * scripts reach a C# class. The binding fills an instance first; AddTo then registers a metatable
 * for the type's objects and builds the global class table, which has a metatable of its own.
 * PushMetatable makes both, so static and instance members resolve the same way. ScriptObjects
 * also calls MakeMetatable, without members, for unbound types. The Lua tables are copies, so
 * members added after AddTo don't reach scripts.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Script;

/// <summary>
/// A C# class as seen from Lua: a global table of static members, callable if the class has a constructor, plus a metatable
/// for instances. The generated binding fills it with function pointers.
/// </summary>
public sealed class ScriptClass
{
    readonly string name;
    readonly Type type;
    /// <summary>
    /// Static members start out empty; unlike the instance members below, they aren't taken over
    /// from the base class.
    /// </summary>
    readonly Dictionary<string, nint> functions = [], getters = [], setters = [];
    readonly Dictionary<string, nint> methods, readers, writers;
    readonly Dictionary<string, long> values = [];
    /// <summary>
    /// Zero means that scripts can't call the class.
    /// </summary>
    nint constructor;

    /// <param name="baseClass">The base class, whose instance members are inherited.</param>
    public ScriptClass(Type type, ScriptClass? baseClass = null)
    {
        this.type = type;
        name = type.Name;
        // These are copies, so the base class must be filled before a derived one is created.
        // Adding a member under an inherited name replaces it here only.
        methods = new(baseClass?.methods ?? []);
        readers = new(baseClass?.readers ?? []);
        writers = new(baseClass?.writers ?? []);
    }

    /// <summary>Adds a static method: Class.Name(...)</summary>
    public void Function(string member, nint function) => functions[member] = function;

    /// <summary>Adds a static getter: Class.Name</summary>
    public void Getter(string member, nint function) => getters[member] = function;

    /// <summary>Adds a static setter: Class.Name = ...</summary>
    public void Setter(string member, nint function) => setters[member] = function;

    /// <summary>Adds an instance method: obj:Name(...)</summary>
    public void Method(string member, nint function) => methods[member] = function;

    /// <summary>Adds an instance getter: obj.Name</summary>
    public void Reader(string member, nint function) => readers[member] = function;

    /// <summary>Adds an instance setter: obj.Name = ...</summary>
    public void Writer(string member, nint function) => writers[member] = function;

    /// <summary>Sets the constructor: Class(...)</summary>
    public void Constructor(nint function) => constructor = function;

    /// <summary>Adds an enum value.</summary>
    public void Value(string member, long value) => values[member] = value;

    /// <summary>
    /// Call this before instances reach Lua, because a userdata keeps the metatable that it was
    /// created with.
    /// </summary>
    public void AddTo(ScriptRuntime runtime)
    {
        var stack = runtime.Enter();
        var state = stack.State;
        runtime.Objects.SetMetatable(type, MakeMetatable(stack, name, Merge(methods, readers), writers));

        // The stack becomes globals, name, class table. With a key and value pushed on top, the
        // class table is at -3.
        Lua.Get(state, Lua.Registry, Lua.Globals);
        stack.Push(name);
        Lua.CreateTable(state, 0, functions.Count + values.Count);
        foreach (var (member, function) in functions)
        {
            stack.Push(member);
            stack.PushMethod(function);
            Lua.Set(state, -3);
        }
        foreach (var (member, value) in values)
        {
            stack.Push(member);
            stack.Push(value);
            Lua.Set(state, -3);
        }
        // Functions and values are left out because Lua consults __index only for keys that the
        // class table itself lacks.
        PushMetatable(stack, name, Merge([], getters), setters);
        if (constructor != 0)
        {
            stack.Push("__call");
            stack.PushMethod(constructor);
            Lua.Set(state, -3);
        }
        Lua.SetMetatable(state, -2);
        // SetMetatable has popped the metatable, so -3 is the globals table again.
        Lua.Set(state, -3);
        Lua.Pop(state);
    }

    /// <returns>The metatable's registry reference.</returns>
    internal static unsafe int MakeMetatable(
        in ScriptStack stack, string name, Dictionary<string, (nint, bool)> members, Dictionary<string, nint> writers)
    {
        PushMetatable(stack, name, members, writers);
        // Lua finalizes a userdata only if __gc is already present when its metatable is set, so
        // it must go in before the reference is handed out.
        stack.Push("__gc");
        stack.PushMethod((nint)(delegate* unmanaged[Cdecl]<nint, int>)&ScriptObjects.Drop);
        Lua.Set(stack.State, -3);
        return Lua.Ref(stack.State, Lua.Registry);
    }

    static Dictionary<string, (nint, bool)> Merge(Dictionary<string, nint> methods, Dictionary<string, nint> readers)
    {
        // The flag is true for readers. They are written last, so a reader wins over a method of
        // the same name.
        var members = methods.ToDictionary(static pair => pair.Key, static pair => (pair.Value, false));
        foreach (var (member, reader) in readers) members[member] = (reader, true);
        return members;
    }

    static void PushMetatable(
        in ScriptStack stack, string name, Dictionary<string, (nint Function, bool IsReader)> members,
        Dictionary<string, nint> writers)
    {
        var state = stack.State;
        // Room for the four fields set below plus the caller's __gc or __call.
        Lua.CreateTable(state, 0, 5);

        stack.Push("__index");
        Lua.CreateTable(state, 0, members.Count);
        foreach (var (member, (function, isReader)) in members)
        {
            stack.Push(member);
            if (isReader) Lua.PushPointer(state, function);
            else stack.PushMethod(function);
            Lua.Set(state, -3);
        }
        stack.Push(name);
        // The closure pops the member table and the name as its two upvalues, which leaves the
        // metatable at -3 for Set.
        Lua.PushClosure(state, Lua.MemberGetter(), 2);
        Lua.Set(state, -3);

        stack.Push("__newindex");
        Lua.CreateTable(state, 0, writers.Count);
        foreach (var (member, writer) in writers)
        {
            stack.Push(member);
            Lua.PushPointer(state, writer);
            Lua.Set(state, -3);
        }
        stack.Push(name);
        Lua.PushClosure(state, Lua.MemberSetter(), 2);
        Lua.Set(state, -3);

        // Stops scripts from reading or replacing the metatable.
        stack.Push("__metatable");
        stack.Push(name);
        Lua.Set(state, -3);
        stack.Push("__name");
        stack.Push(name);
        Lua.Set(state, -3);
    }
}
