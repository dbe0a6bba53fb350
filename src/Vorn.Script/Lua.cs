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
/// The Lua C API. These functions must never raise a Lua error when called from C#, because its longjmp would cross managed
/// frames. So only raw access (no metamethods) is used, and the memory limit does not apply to calls from C#.
/// </summary>
/// <remarks>
/// Functions that neither allocate nor call back suppress the GC transition, which would cost more than the call itself.
/// </remarks>
static unsafe partial class Lua
{
    public const int Registry = -1001000;
    public const int Globals = 2;

    const string Library = "lua54", GuardLibrary = "vorn-script";

    [LibraryImport(GuardLibrary, EntryPoint = "vorn_script_open")]
    public static partial nint Open(nuint maxMemory);

    [LibraryImport(GuardLibrary, EntryPoint = "vorn_script_close")]
    public static partial void Close(nint state);

    /// <summary>Starts a call to the function with this registry reference. Returns 0 if the stack is full.</summary>
    [LibraryImport(GuardLibrary, EntryPoint = "vorn_script_begin"), SuppressGCTransition]
    public static partial int Begin(nint state, int function);

    /// <summary>
    /// Call after <see cref="Begin"/> and pushing the arguments; results is 0 or 1. A result is left on top of one extra value,
    /// so pop both. Returns nonzero with an error and its traceback on the stack if the call fails.
    /// </summary>
    [LibraryImport(GuardLibrary, EntryPoint = "vorn_script_call")]
    public static partial int Call(nint state, int arguments, int results);

    [LibraryImport(GuardLibrary, EntryPoint = "vorn_script_expire")]
    public static partial void Expire(Guard* guard, int call);

    /// <summary>CPU time used by the script thread, in milliseconds.</summary>
    [LibraryImport(GuardLibrary, EntryPoint = "vorn_script_time")]
    public static partial long CpuTime(Guard* guard);

    [LibraryImport(GuardLibrary, EntryPoint = "vorn_script_method")]
    public static partial nint Method();

    [LibraryImport(GuardLibrary, EntryPoint = "vorn_script_get")]
    public static partial nint MemberGetter();

    [LibraryImport(GuardLibrary, EntryPoint = "vorn_script_set")]
    public static partial nint MemberSetter();

    [LibraryImport(GuardLibrary, EntryPoint = "vorn_script_enter")]
    public static partial nint EnterCoroutine();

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

    /// <summary>Pushes the file and line at a call stack level; level 1 is the script that called into C#.</summary>
    [LibraryImport(Library, EntryPoint = "luaL_where")]
    public static partial void PushSourceLocation(nint state, int level);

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
    public static partial int Ref(nint state, int table);

    [LibraryImport(Library, EntryPoint = "luaL_unref")]
    public static partial void Unref(nint state, int table, int reference);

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
    public static partial long ToInteger(nint state, int index, int* success);

    [LibraryImport(Library, EntryPoint = "lua_tonumberx"), SuppressGCTransition]
    public static partial double ToNumber(nint state, int index, int* success);

    [LibraryImport(Library, EntryPoint = "lua_touserdata"), SuppressGCTransition]
    public static partial void* ToUserdata(nint state, int index);

    /// <summary>Use on strings only: Lua would convert a number in place.</summary>
    [LibraryImport(Library, EntryPoint = "lua_tolstring"), SuppressGCTransition]
    public static partial byte* ToText(nint state, int index, nuint* length);

    public static void Pop(nint state, int count = 1) => SetTop(state, -count - 1);

    /// <summary>Returns the guard shared by all coroutines of a runtime, stored in the state's extra space.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Guard* GuardOf(nint state) => ((Guard**)state)[-1];
}

/// <summary>Mirrors the leading members of the per-runtime Guard struct in native/script.c.</summary>
[StructLayout(LayoutKind.Sequential)]
unsafe struct Guard
{
    public nint Owner;

    /// <summary>The running coroutine, or the main thread.</summary>
    public nint Running;

    public nuint Memory, MaxMemory;

    /// <summary>Serial number of the outermost call into Lua; 0 when idle.</summary>
    public volatile int Call;
}
