using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Script;

enum LuaType
{
    None = -1,
    Nil,
    Boolean,
    LightUserdata,
    Number,
    String,
    Table,
    Function,
    Userdata,
    Thread,
}

/// <summary>
/// The C interface of Lua. None of these functions may raise an error where the game calls them, since that would jump over
/// its frames: so no metamethods are called, and memory is not refused to the game.
/// </summary>
/// <remarks>
/// Those that neither allocate nor call back don't tell .NET that native code runs: that would cost more than they do.
/// </remarks>
static unsafe partial class Lua
{
    public const int Registry = -1001000;
    public const int Globals = 2;

    const string Library = "lua54", Guards = "vorn-script";

    [LibraryImport(Guards, EntryPoint = "vorn_script_open")]
    public static partial nint Open(nuint mostMemory);

    [LibraryImport(Guards, EntryPoint = "vorn_script_close")]
    public static partial void Close(nint state);

    /// <summary>Begins a call of the function that Lua keeps under a number. 0: the stack is full.</summary>
    [LibraryImport(Guards, EntryPoint = "vorn_script_begin"), SuppressGCTransition]
    public static partial int Begin(nint state, int function);

    /// <summary>
    /// Goes on behind the arguments, for one result or none. A result lies on top of one more value. Not 0: an error lies on the
    /// stack, with its trace.
    /// </summary>
    [LibraryImport(Guards, EntryPoint = "vorn_script_call")]
    public static partial int Call(nint state, int arguments, int results);

    [LibraryImport(Guards, EntryPoint = "vorn_script_expire")]
    public static partial void Expire(Guard* guard, int call);

    /// <summary>Milliseconds for which the processor has worked on the scripts' thread.</summary>
    [LibraryImport(Guards, EntryPoint = "vorn_script_time")]
    public static partial long WorkTime(Guard* guard);

    [LibraryImport(Guards, EntryPoint = "vorn_script_method")]
    public static partial nint Method();

    [LibraryImport(Guards, EntryPoint = "vorn_script_get")]
    public static partial nint MemberGetter();

    [LibraryImport(Guards, EntryPoint = "vorn_script_set")]
    public static partial nint MemberSetter();

    [LibraryImport(Guards, EntryPoint = "vorn_script_resume")]
    public static partial nint Resume();

    [LibraryImport(Library, EntryPoint = "luaL_openlibs")]
    public static partial void OpenLibraries(nint state);

    [LibraryImport(Library, EntryPoint = "luaL_loadbufferx", StringMarshalling = StringMarshalling.Utf8)]
    public static partial int Load(nint state, byte* text, nuint length, string name, string mode);

    [LibraryImport(Library, EntryPoint = "lua_gc")]
    public static partial int Collect(nint state, int what);

    [LibraryImport(Library, EntryPoint = "lua_checkstack"), SuppressGCTransition]
    public static partial int EnsureStack(nint state, int more);

    [LibraryImport(Library, EntryPoint = "lua_pushlstring")]
    public static partial nint PushString(nint state, byte* text, nuint length);

    /// <summary>Pushes file and line of a running function, 1 for the one that called the game.</summary>
    [LibraryImport(Library, EntryPoint = "luaL_where")]
    public static partial void PushPlace(nint state, int level);

    [LibraryImport(Library, EntryPoint = "lua_pushcclosure")]
    public static partial void PushClosure(nint state, nint function, int upvalues);

    [LibraryImport(Library, EntryPoint = "lua_createtable")]
    public static partial void CreateTable(nint state, int elements, int members);

    [LibraryImport(Library, EntryPoint = "lua_newuserdatauv")]
    public static partial void* CreateUserdata(nint state, nuint size, int values);

    [LibraryImport(Library, EntryPoint = "lua_setmetatable")]
    public static partial int SetMetatable(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_rawset")]
    public static partial void Set(nint state, int table);

    [LibraryImport(Library, EntryPoint = "lua_rawseti")]
    public static partial void Set(nint state, int table, long index);

    [LibraryImport(Library, EntryPoint = "lua_next")]
    public static partial int Next(nint state, int table);

    [LibraryImport(Library, EntryPoint = "luaL_ref")]
    public static partial int Keep(nint state, int table);

    [LibraryImport(Library, EntryPoint = "luaL_unref")]
    public static partial void Release(nint state, int table, int reference);

    [LibraryImport(Library, EntryPoint = "lua_rawget"), SuppressGCTransition]
    public static partial LuaType Get(nint state, int table);

    [LibraryImport(Library, EntryPoint = "lua_rawgeti"), SuppressGCTransition]
    public static partial LuaType Get(nint state, int table, long index);

    [LibraryImport(Library, EntryPoint = "lua_rawlen"), SuppressGCTransition]
    public static partial nuint Length(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_gettop"), SuppressGCTransition]
    public static partial int Top(nint state);

    [LibraryImport(Library, EntryPoint = "lua_settop"), SuppressGCTransition]
    public static partial void SetTop(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_rotate"), SuppressGCTransition]
    public static partial void Rotate(nint state, int index, int steps);

    [LibraryImport(Library, EntryPoint = "lua_pushvalue"), SuppressGCTransition]
    public static partial void PushCopy(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_pushnil"), SuppressGCTransition]
    public static partial void PushNil(nint state);

    [LibraryImport(Library, EntryPoint = "lua_pushboolean"), SuppressGCTransition]
    public static partial void PushBoolean(nint state, int value);

    [LibraryImport(Library, EntryPoint = "lua_pushinteger"), SuppressGCTransition]
    public static partial void PushInteger(nint state, long value);

    [LibraryImport(Library, EntryPoint = "lua_pushnumber"), SuppressGCTransition]
    public static partial void PushNumber(nint state, double value);

    [LibraryImport(Library, EntryPoint = "lua_pushlightuserdata"), SuppressGCTransition]
    public static partial void PushPointer(nint state, nint value);

    [LibraryImport(Library, EntryPoint = "lua_type"), SuppressGCTransition]
    public static partial LuaType TypeOf(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_isinteger"), SuppressGCTransition]
    public static partial int IsInteger(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_toboolean"), SuppressGCTransition]
    public static partial int ToBoolean(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_tointegerx"), SuppressGCTransition]
    public static partial long ToInteger(nint state, int index, int* isOne);

    [LibraryImport(Library, EntryPoint = "lua_tonumberx"), SuppressGCTransition]
    public static partial double ToNumber(nint state, int index, int* isOne);

    [LibraryImport(Library, EntryPoint = "lua_touserdata"), SuppressGCTransition]
    public static partial void* ToUserdata(nint state, int index);

    /// <summary>Only for what is text already: a number would be changed in place.</summary>
    [LibraryImport(Library, EntryPoint = "lua_tolstring"), SuppressGCTransition]
    public static partial byte* ToText(nint state, int index, nuint* length);

    public static void Pop(nint state, int count = 1) => SetTop(state, -count - 1);

    /// <summary>What all coroutines of a runtime share.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Guard* GuardOf(nint state) => ((Guard**)state)[-1];
}

/// <summary>The first members of what native/script.c keeps for each runtime.</summary>
[StructLayout(LayoutKind.Sequential)]
unsafe struct Guard
{
    public nint Owner;

    /// <summary>The coroutine that runs, or the main one.</summary>
    public nint Running;

    public nuint Memory, MostMemory;

    /// <summary>Numbers the call from outside that the scripts work on; 0 while there is none.</summary>
    public volatile int Call;
}
