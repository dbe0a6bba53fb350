using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Text;

namespace Vorn.Script;

/// <summary>
/// The values that pass between the game and the scripts: arguments from 1 on, results on top. The generated binding reads
/// and writes them.
/// </summary>
public readonly unsafe struct ScriptStack(nint state)
{
    public nint State { get; } = state;

    /// <summary>How many values there are.</summary>
    public int Count => Lua.Top(State);

    // What a value is, to choose among methods of the same name.

    public bool IsNil(int place) => Lua.TypeOf(State, place) <= LuaType.Nil;

    public bool IsNumber(int place) => Lua.TypeOf(State, place) == LuaType.Number;

    public bool IsText(int place) => Lua.TypeOf(State, place) is LuaType.String or LuaType.Nil or LuaType.None;

    public bool IsBool(int place) => Lua.TypeOf(State, place) == LuaType.Boolean;

    public bool IsFunction(int place) => Lua.TypeOf(State, place) is LuaType.Function or LuaType.Nil or LuaType.None;

    public bool IsTable(int place) => Lua.TypeOf(State, place) is LuaType.Table or LuaType.Nil or LuaType.None;

    public bool Is<T>(int place) where T : class => Thing(place) is { } thing ? thing is T : IsNil(place);

    // Reading.

    /// <summary>Of a fraction, the whole part.</summary>
    public long Integer(int place)
    {
        int isOne;
        var value = Lua.ToInteger(State, place, &isOne);
        return isOne != 0 ? value : (long)Number(place);
    }

    public double Number(int place)
    {
        int isOne;
        var value = Lua.ToNumber(State, place, &isOne);
        return isOne != 0 ? value : throw Wrong(place, "a number");
    }

    public bool Bool(int place) => Lua.ToBoolean(State, place) != 0;

    /// <summary>Null for nil. Numbers are written out.</summary>
    public string? Text(int place)
    {
        switch (Lua.TypeOf(State, place))
        {
            case LuaType.String:
                nuint length;
                var text = Lua.ToText(State, place, &length);
                return Encoding.UTF8.GetString(text, (int)length);
            case LuaType.Number:
                return Lua.IsInteger(State, place) != 0
                    ? Integer(place).ToString(CultureInfo.InvariantCulture)
                    : Number(place).ToString(CultureInfo.InvariantCulture);
            case LuaType.None or LuaType.Nil:
                return null;
            default:
                throw Wrong(place, "a text");
        }
    }

    /// <summary>An object of the game; null for nil.</summary>
    public T? Object<T>(int place) where T : class
    {
        var thing = Thing(place);
        if (thing is T wanted) return wanted;
        return thing == null && IsNil(place) ? null : throw Wrong(place, typeof(T).Name);
    }

    /// <summary>The object whose member is used.</summary>
    public T Self<T>() where T : class =>
        Thing(1) as T ?? throw new ScriptError(
            $"It is called on no {typeof(T).Name}: between the object and its method stands a colon.");

    public ScriptFunction? Function(int place) => Lua.TypeOf(State, place) switch
    {
        LuaType.Function => ScriptRuntime.Of(State).Functions.At(State, place),
        LuaType.None or LuaType.Nil => null,
        _ => throw Wrong(place, "a function"),
    };

    public ScriptTable? Table(int place) => Lua.TypeOf(State, place) switch
    {
        LuaType.Table => new ScriptTable(ScriptRuntime.Of(State), State, place),
        LuaType.None or LuaType.Nil => null,
        _ => throw Wrong(place, "a table"),
    };

    /// <summary>Whatever it is. All numbers come as double.</summary>
    public object? Any(int place) => Lua.TypeOf(State, place) switch
    {
        LuaType.Boolean => Bool(place),
        LuaType.Number => Number(place),
        LuaType.String => Text(place),
        LuaType.Table => Table(place),
        LuaType.Function => Function(place),
        LuaType.Userdata => Thing(place),
        _ => null,
    };

    /// <summary>The elements of a table from 1 up to the first gap.</summary>
    public T[]? Array<T>(int place, Func<ScriptStack, int, T> read)
    {
        if (IsNil(place)) return null;
        if (Lua.TypeOf(State, place) != LuaType.Table) throw Wrong(place, "a table");
        if (place < 0) place += Count + 1;
        var array = new T[(int)Lua.Length(State, place)];
        for (var i = 0; i < array.Length; i++)
        {
            Lua.Get(State, place, i + 1);
            array[i] = read(this, -1);
            Lua.Pop(State);
        }
        return array;
    }

    /// <summary>The members of a table such as { method = "a", page = 2 }.</summary>
    public Dictionary<string, string>? Texts(int place)
    {
        if (IsNil(place)) return null;
        if (Lua.TypeOf(State, place) != LuaType.Table) throw Wrong(place, "a table");
        if (place < 0) place += Count + 1;
        var texts = new Dictionary<string, string>();
        Lua.PushNil(State);
        while (Lua.Next(State, place) != 0)
        {
            texts[Text(-2)!] = Text(-1)!;
            Lua.Pop(State);
        }
        return texts;
    }

    /// <summary>From { x =, y =, z = } or { 1, 2, 3 }.</summary>
    public Vector3 Vector3(int place) => new(Part(place, "x", 1), Part(place, "y", 2), Part(place, "z", 3));

    /// <inheritdoc cref="Vector3"/>
    public Vector2 Vector2(int place) => new(Part(place, "x", 1), Part(place, "y", 2));

    /// <summary>From { r =, g =, b =, a = } or { 1, 1, 1, 1 }.</summary>
    public Vector4 Color(int place) =>
        new(Part(place, "r", 1), Part(place, "g", 2), Part(place, "b", 3), Part(place, "a", 4, missing: 1));

    // Writing.

    public void PushNil() => Lua.PushNil(State);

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
        const int short_ = 256;
        var most = Encoding.UTF8.GetMaxByteCount(text.Length);
        var bytes = most <= short_ ? stackalloc byte[short_] : new byte[most];
        var length = Encoding.UTF8.GetBytes(text, bytes);
        fixed (byte* first = bytes) Lua.PushString(State, first, (nuint)length);
    }

    public void Push(Vector2 value)
    {
        Lua.CreateTable(State, 0, 2);
        SetPart("x", value.X);
        SetPart("y", value.Y);
    }

    public void Push(Vector3 value)
    {
        Lua.CreateTable(State, 0, 3);
        SetPart("x", value.X);
        SetPart("y", value.Y);
        SetPart("z", value.Z);
    }

    public void PushArea(float x, float y, float width, float height)
    {
        Lua.CreateTable(State, 0, 4);
        SetPart("x", x);
        SetPart("y", y);
        SetPart("width", width);
        SetPart("height", height);
    }

    public void Push(ScriptValue value) => value.PushTo(State);

    /// <summary>Whatever it is: simple values as Lua's own, lists as tables, others as objects of the game.</summary>
    public void Push(object? value)
    {
        switch (value)
        {
            case null: Lua.PushNil(State); break;
            case bool yes: Push(yes); break;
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
            case ScriptValue own: own.PushTo(State); break;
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

    // Tables, by their places. Metamethods are not asked.

    /// <summary>Pushes a new one.</summary>
    public void PushTable(int elements = 0, int members = 0) => Lua.CreateTable(State, elements, members);

    /// <summary>Puts the key on top in exchange for its value.</summary>
    public void Get(int table) => Lua.Get(State, table);

    public void GetElement(int table, long number) => Lua.Get(State, table, number);

    /// <summary>Takes a key and its value from the top.</summary>
    public void Set(int table) => Lua.Set(State, table);

    /// <summary>Takes the value from the top.</summary>
    public void SetElement(int table, long number) => Lua.Set(State, table, number);

    public int LengthOf(int table) => (int)Lua.Length(State, table);

    /// <summary>Gives the table below what its missing members are looked up in: the value on top, which it takes.</summary>
    public void SetMetatable(int table) => Lua.SetMetatable(State, table);

    public void PushCopy(int place) => Lua.PushCopy(State, place);

    public void Pop(int count = 1) => Lua.Pop(State, count);

    /// <summary>There is always room for some 20 values; who goes deep asks for more.</summary>
    public void MakeRoom(int values)
    {
        if (Lua.EnsureStack(State, values) == 0) throw new ScriptError("There are too many values at once.");
    }

    // For the binding.

    /// <summary>Hands an error to the script; the method's result.</summary>
    public int Fail(Exception error)
    {
        var text = error is ScriptError ? error.Message : $"{error.GetType().Name}: {error.Message}";
        if (error is not ScriptError) ScriptRuntime.Of(State).Report($"A script's call failed with {error}");
        Lua.SetTop(State, 0);
        Lua.PushPlace(State, 1);
        Push(Text(1) + text);
        return -1;
    }

    public int NoneFits(string method) => Fail(new ScriptError($"{method} takes no such arguments."));

    internal void PushMethod(nint function)
    {
        Lua.PushPointer(State, function);
        Lua.PushClosure(State, Lua.Method(), 1);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    object? Thing(int place)
    {
        var slot = (int*)Lua.ToUserdata(State, place);
        return slot == null ? null : ScriptRuntime.Of(State).Objects[*slot];
    }

    float Part(int place, string name, int number, float missing = 0)
    {
        if (Lua.TypeOf(State, place) != LuaType.Table) throw Wrong(place, "a table");
        if (place < 0) place += Count + 1;
        Push(name);
        if (Lua.Get(State, place) == LuaType.Nil)
        {
            Lua.Pop(State);
            Lua.Get(State, place, number);
        }
        var value = IsNil(-1) ? missing : (float)Number(-1);
        Lua.Pop(State);
        return value;
    }

    void SetPart(string name, float value)
    {
        Push(name);
        Push((double)value);
        Lua.Set(State, -3);
    }

    ScriptError Wrong(int place, string wanted)
    {
        var type = Lua.TypeOf(State, place);
        var got = type switch
        {
            LuaType.None or LuaType.Nil => "nothing",
            LuaType.Userdata => Thing(place)?.GetType().Name ?? "an object",
            _ => type.ToString().ToLowerInvariant(),
        };
        return new ScriptError(place > 0 ? $"Argument {place} must be {wanted}, not {got}." : $"It must be {wanted}, not {got}.");
    }
}
