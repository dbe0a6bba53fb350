using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Text;

namespace Vorn.Script;

/// <summary>
/// Typed access to the Lua stack, used mainly by the generated binding. Arguments start at index 1; results are pushed on
/// top.
/// </summary>
public readonly unsafe struct ScriptStack(nint state)
{
    public nint State { get; } = state;

    /// <summary>Number of values on the stack.</summary>
    public int Count => Lua.Top(State);

    // Type tests, for overload resolution.

    public bool IsNil(int index) => Lua.TypeOf(State, index) <= LuaType.Nil;

    public bool IsNumber(int index) => Lua.TypeOf(State, index) == LuaType.Number;

    /// <summary>False for a float such as 2.0.</summary>
    public bool IsInteger(int index) => Lua.IsInteger(State, index) != 0;

    public bool IsText(int index) => Lua.TypeOf(State, index) is LuaType.String or LuaType.Nil or LuaType.None;

    public bool IsBool(int index) => Lua.TypeOf(State, index) == LuaType.Boolean;

    public bool IsFunction(int index) => Lua.TypeOf(State, index) is LuaType.Function or LuaType.Nil or LuaType.None;

    public bool IsTable(int index) => Lua.TypeOf(State, index) is LuaType.Table or LuaType.Nil or LuaType.None;

    public bool Is<T>(int index) where T : class => ObjectAt(index) is { } instance ? instance is T : IsNil(index);

    // Reading.

    /// <summary>Truncates a fractional number.</summary>
    public long Integer(int index)
    {
        int success;
        var value = Lua.ToInteger(State, index, &success);
        return success != 0 ? value : (long)Number(index);
    }

    public double Number(int index)
    {
        int success;
        var value = Lua.ToNumber(State, index, &success);
        return success != 0 ? value : throw TypeError(index, "a number");
    }

    public bool Bool(int index) => Lua.ToBoolean(State, index) != 0;

    /// <summary>Returns null for nil. Numbers are converted to strings.</summary>
    public string? Text(int index)
    {
        switch (Lua.TypeOf(State, index))
        {
            case LuaType.String:
                nuint length;
                var text = Lua.ToText(State, index, &length);
                return Encoding.UTF8.GetString(text, (int)length);
            case LuaType.Number:
                return IsInteger(index)
                    ? Integer(index).ToString(CultureInfo.InvariantCulture)
                    : Number(index).ToString(CultureInfo.InvariantCulture);
            case LuaType.None or LuaType.Nil:
                return null;
            default:
                throw TypeError(index, "a string");
        }
    }

    /// <summary>Reads a C# object; null for nil.</summary>
    public T? Object<T>(int index) where T : class
    {
        var instance = ObjectAt(index);
        if (instance is T wanted) return wanted;
        return instance == null && IsNil(index) ? null : throw TypeError(index, typeof(T).Name);
    }

    /// <summary>Reads the receiver of an instance member, at index 1.</summary>
    public T Self<T>() where T : class =>
        ObjectAt(1) as T ?? throw new ScriptError(
            $"The receiver must be a {typeof(T).Name}: call methods with a colon, as in object:Method().");

    public ScriptFunction? Function(int index) => Lua.TypeOf(State, index) switch
    {
        LuaType.Function => ScriptRuntime.Of(State).Functions.At(State, index),
        LuaType.None or LuaType.Nil => null,
        _ => throw TypeError(index, "a function"),
    };

    public ScriptTable? Table(int index) => Lua.TypeOf(State, index) switch
    {
        LuaType.Table => new ScriptTable(ScriptRuntime.Of(State), State, index),
        LuaType.None or LuaType.Nil => null,
        _ => throw TypeError(index, "a table"),
    };

    /// <summary>Reads a value of any type. All numbers are returned as double.</summary>
    public object? Any(int index) => Lua.TypeOf(State, index) switch
    {
        LuaType.Boolean => Bool(index),
        LuaType.Number => Number(index),
        LuaType.String => Text(index),
        LuaType.Table => Table(index),
        LuaType.Function => Function(index),
        LuaType.Userdata => ObjectAt(index),
        _ => null,
    };

    /// <summary>Reads the array part of a table.</summary>
    public T[]? Array<T>(int index, Func<ScriptStack, int, T> read)
    {
        if (IsNil(index)) return null;
        if (Lua.TypeOf(State, index) != LuaType.Table) throw TypeError(index, "a table");
        if (index < 0) index += Count + 1;
        var array = new T[LengthOfList(index)];
        for (var i = 0; i < array.Length; i++)
        {
            Lua.Get(State, index, i + 1);
            array[i] = read(this, -1);
            Lua.Pop(State);
        }
        return array;
    }

    /// <summary>Reads a table such as { method = "a", page = 2 } as string pairs.</summary>
    public Dictionary<string, string>? Texts(int index)
    {
        if (IsNil(index)) return null;
        if (Lua.TypeOf(State, index) != LuaType.Table) throw TypeError(index, "a table");
        if (index < 0) index += Count + 1;
        var texts = new Dictionary<string, string>();
        Lua.PushNil(State);
        while (Lua.Next(State, index) != 0)
        {
            texts[Text(-2)!] = Text(-1)!;
            Lua.Pop(State);
        }
        return texts;
    }

    /// <summary>Reads { x =, y =, z = } or { 1, 2, 3 }.</summary>
    public Vector3 Vector3(int index) =>
        new(ReadComponent(index, "x", 1), ReadComponent(index, "y", 2), ReadComponent(index, "z", 3));

    /// <inheritdoc cref="Vector3"/>
    public Vector2 Vector2(int index) => new(ReadComponent(index, "x", 1), ReadComponent(index, "y", 2));

    /// <summary>Reads { r =, g =, b =, a = } or { 1, 1, 1, 1 }.</summary>
    public Vector4 Color(int index) => new(
        ReadComponent(index, "r", 1), ReadComponent(index, "g", 2),
        ReadComponent(index, "b", 3), ReadComponent(index, "a", 4, missing: 1));

    // Writing.

    public void Push(bool value) => Lua.PushBoolean(State, value ? 1 : 0);

    public void Push(long value) => Lua.PushInteger(State, value);

    public void Push(double value) => Lua.PushNumber(State, value);

    public void Push(string? text)
    {
        if (text == null)
        {
            Lua.PushNil(State);
            return;
        }
        const int stackLimit = 256;
        var maxBytes = Encoding.UTF8.GetMaxByteCount(text.Length);
        var bytes = maxBytes <= stackLimit ? stackalloc byte[stackLimit] : new byte[maxBytes];
        var length = Encoding.UTF8.GetBytes(text, bytes);
        fixed (byte* first = bytes) Lua.PushString(State, first, (nuint)length);
    }

    public void Push(Vector2 value)
    {
        Lua.CreateTable(State, 0, 2);
        SetComponent("x", value.X);
        SetComponent("y", value.Y);
    }

    public void Push(Vector3 value)
    {
        Lua.CreateTable(State, 0, 3);
        SetComponent("x", value.X);
        SetComponent("y", value.Y);
        SetComponent("z", value.Z);
    }

    public void PushArea(float x, float y, float width, float height)
    {
        Lua.CreateTable(State, 0, 4);
        SetComponent("x", x);
        SetComponent("y", y);
        SetComponent("width", width);
        SetComponent("height", height);
    }

    public void Push(ScriptValue value) => value.PushTo(State);

    /// <summary>Pushes primitives as Lua values, vectors and lists as tables, and other objects as userdata.</summary>
    public void Push(object? value)
    {
        switch (value)
        {
            case null: Lua.PushNil(State); break;
            case bool flag: Push(flag); break;
            case int number: Push((long)number); break;
            case double number: Push(number); break;
            case float number: Push((double)number); break;
            case string text: Push(text); break;
            case ulong number: Push((long)number); break;
            case Enum or byte or sbyte or short or ushort or uint or long:
                Push(Convert.ToInt64(value, CultureInfo.InvariantCulture));
                break;
            case Vector2 vector: Push(vector); break;
            case Vector3 vector: Push(vector); break;
            case ScriptValue scriptValue: scriptValue.PushTo(State); break;
            case IList list: Push(list); break;
            default: ScriptRuntime.Of(State).Objects.Push(State, value); break;
        }
    }

    void Push(IList list)
    {
        Lua.CreateTable(State, list.Count, 0);
        for (var i = 0; i < list.Count; i++)
        {
            Push(list[i]);
            Lua.Set(State, -2, i + 1);
        }
    }

    // Raw table access (no metamethods). Tables are given by stack index.

    /// <summary>Pushes a new, empty table.</summary>
    public void PushTable(int elements = 0, int members = 0) => Lua.CreateTable(State, elements, members);

    /// <summary>Replaces the key on top of the stack with its value.</summary>
    public void Get(int table) => Lua.Get(State, table);

    public void GetElement(int table, long number) => Lua.Get(State, table, number);

    /// <summary>Pops a key and a value (on top) and stores them in the table.</summary>
    public void Set(int table) => Lua.Set(State, table);

    /// <summary>Pops a value and stores it in the table.</summary>
    public void SetElement(int table, long number) => Lua.Set(State, table, number);

    public int LengthOf(int table) => (int)Lua.Length(State, table);

    /// <summary>Length of a list that a script has filled, and which may contain nil.</summary>
    /// <exception cref="ScriptError">The list is nearly empty. Lua may report any length for a few scattered entries.</exception>
    public int LengthOfList(int table)
    {
        const int alwaysAllowed = 1000, maxSlotsPerEntry = 16;
        var length = Lua.Length(State, table);
        if (length > alwaysAllowed && length / maxSlotsPerEntry > (nuint)CountEntries(table))
        {
            throw new ScriptError($"A list of length {length} is nearly empty.");
        }
        return (int)length;
    }

    /// <summary>Pops a table and makes it the metatable of the table at this index.</summary>
    public void SetMetatable(int table) => Lua.SetMetatable(State, table);

    public void PushCopy(int index) => Lua.PushCopy(State, index);

    public void Pop(int count = 1) => Lua.Pop(State, count);

    /// <summary>Grows the stack. About 20 free slots are always available without this.</summary>
    public void MakeRoom(int values)
    {
        if (Lua.EnsureStack(State, values) == 0) throw new ScriptError("The Lua stack is full.");
    }

    /// <inheritdoc cref="ScriptRuntime.IsMemoryExhausted"/>
    public bool IsMemoryExhausted() => ScriptRuntime.Of(State).IsMemoryExhausted();

    // For the binding.

    /// <summary>Pushes an error for the script. Return the result (-1) from the bound method to raise it.</summary>
    public int Fail(Exception error)
    {
        var text = error is ScriptError ? error.Message : $"{error.GetType().Name}: {error.Message}";
        if (error is not ScriptError) ScriptRuntime.Of(State).Report($"A script's call failed with {error}");
        Lua.SetTop(State, 0);
        Lua.PushSourceLocation(State, 1);
        Push(Text(1) + text);
        return -1;
    }

    public int NoneFits(string method) => Fail(new ScriptError($"No overload of {method} takes these arguments."));

    internal void PushMethod(nint function)
    {
        Lua.PushPointer(State, function);
        Lua.PushClosure(State, Lua.Method(), 1);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    object? ObjectAt(int index)
    {
        var slot = (int*)Lua.ToUserdata(State, index);
        return slot == null ? null : ScriptRuntime.Of(State).Objects[*slot];
    }

    float ReadComponent(int index, string name, int number, float missing = 0)
    {
        if (Lua.TypeOf(State, index) != LuaType.Table) throw TypeError(index, "a table");
        if (index < 0) index += Count + 1;
        Push(name);
        if (Lua.Get(State, index) == LuaType.Nil)
        {
            Lua.Pop(State);
            Lua.Get(State, index, number);
        }
        var value = IsNil(-1) ? missing : (float)Number(-1);
        Lua.Pop(State);
        return value;
    }

    void SetComponent(string name, float value)
    {
        Push(name);
        Push((double)value);
        Lua.Set(State, -3);
    }

    int CountEntries(int table)
    {
        if (table < 0) table += Count + 1;
        var count = 0;
        Lua.PushNil(State);
        while (Lua.Next(State, table) != 0)
        {
            count++;
            Lua.Pop(State);
        }
        return count;
    }

    ScriptError TypeError(int index, string wanted)
    {
        var type = Lua.TypeOf(State, index);
        var got = type switch
        {
            LuaType.None or LuaType.Nil => "nothing",
            LuaType.Userdata => ObjectAt(index)?.GetType().Name ?? "an object",
            _ => type.ToString().ToLowerInvariant(),
        };
        var subject = index > 0 ? $"Argument {index}" : "The value";
        return new ScriptError($"{subject} must be {wanted}, not {got}.");
    }
}
