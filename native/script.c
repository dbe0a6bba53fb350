// The C half of the script runtime. Lua raises errors with longjmp, which must never cross a managed frame, so all calls
// between the game and Lua go through this file. It also aborts scripts that exceed their time or memory limit.

#include <pthread.h>
#include <signal.h>
#include <stdlib.h>
#include <time.h>

// The parts of the Lua 5.4 API used here, declared by hand so that the build needs no Lua headers.
typedef struct lua_State lua_State;
typedef struct lua_Debug lua_Debug;
typedef int (*lua_CFunction)(lua_State *);
typedef void *(*lua_Alloc)(void *, void *, size_t, size_t);
typedef void (*lua_Hook)(lua_State *, lua_Debug *);

enum { ALL_RESULTS = -1, TYPE_LIGHT_USERDATA = 2, REGISTRY = -1001000, FIRST_UPVALUE = REGISTRY - 1 };
enum { CALL_HOOK = 1, COUNT_HOOK = 8, STATUS_YIELD = 1 };

extern lua_State *lua_newstate(lua_Alloc, void *);
extern void lua_close(lua_State *);
extern int lua_gettop(lua_State *);
extern void lua_settop(lua_State *, int);
extern void lua_rotate(lua_State *, int, int);
extern int lua_type(lua_State *, int);
extern void *lua_touserdata(lua_State *, int);
extern lua_State *lua_tothread(lua_State *, int);
extern const char *lua_tolstring(lua_State *, int, size_t *);
extern void lua_pushvalue(lua_State *, int);
extern const char *lua_pushstring(lua_State *, const char *);
extern void lua_pushcclosure(lua_State *, lua_CFunction, int);
extern int lua_rawget(lua_State *, int);
extern int lua_rawgeti(lua_State *, int, long long);
extern int lua_checkstack(lua_State *, int);
extern int lua_pcallk(lua_State *, int, int, int, long, void *);
extern int lua_error(lua_State *);
extern void lua_sethook(lua_State *, lua_Hook, int, int);
extern lua_Hook lua_gethook(lua_State *);
extern int lua_status(lua_State *);
extern void lua_pushboolean(lua_State *, int);
extern int luaL_error(lua_State *, const char *, ...);
extern void luaL_traceback(lua_State *, lua_State *, const char *, int);

// A managed function callable from Lua. Returns its result count, or -1 with an error on top of the stack.
typedef int (*GameFunction)(lua_State *);

// Per-runtime state. The members above the line are shared with C# and must match struct Guard in Lua.cs.
typedef struct {
    void *owner;
    lua_State *running;     // the running coroutine, or the main thread
    size_t memory, max_memory;
    volatile int call;      // serial number of the outermost call into Lua; 0 when idle
    // ---
    int last_call;
    int in_game;            // nonzero in managed code, where the memory limit is off: a Lua error would longjmp over it
    volatile int expired;   // the current call has exceeded its time limit
    pthread_t thread;
    clockid_t clock;        // CPU-time clock of the script thread
} Guard;

// initial-exec, so that reading it (also from the signal handler) needs no call to __tls_get_addr.
static _Thread_local Guard *active_guard __attribute__((tls_model("initial-exec")));

static Guard *guard_of(lua_State *L) { return *(Guard **)((char *)L - sizeof(void *)); }

static void *allocate(void *data, void *old, size_t old_size, size_t size)
{
    Guard *guard = data;
    if (!old) old_size = 0;
    if (size == 0) {
        free(old);
        guard->memory -= old_size;
        return NULL;
    }
    if (size > old_size && guard->memory + (size - old_size) > guard->max_memory && !guard->in_game) return NULL;
    void *moved = realloc(old, size);
    if (moved) guard->memory += size - old_size;
    return moved;
}

static int raise_timeout(lua_State *L) { return luaL_error(L, "the script exceeded its time limit"); }

// Fires on every instruction, and on every call because a library function can loop over C metamethods without running one.
// It may fire in a coroutine that outlived the expired call, in which case it removes itself.
static void on_hook(lua_State *L, lua_Debug *debug)
{
    (void)debug;
    Guard *guard = guard_of(L);
    if (!guard->expired) lua_sethook(L, NULL, 0, 0);
    else if (!guard->in_game) raise_timeout(L);
}

// Runs on the script thread. lua_sethook is the only Lua function that is safe to call from a signal handler.
static void on_signal(int signal)
{
    (void)signal;
    Guard *guard = active_guard;
    if (guard && guard->expired) lua_sethook(guard->running, on_hook, CALL_HOOK | COUNT_HOOK, 1);
}

static int call_game(lua_State *L, GameFunction function)
{
    Guard *guard = guard_of(L);
    guard->in_game++;
    int results = function(L);
    guard->in_game--;
    if (results < 0) return lua_error(L);
    return guard->expired ? raise_timeout(L) : results;
}

static int method(lua_State *L) { return call_game(L, (GameFunction)lua_touserdata(L, FIRST_UPVALUE)); }

// __index. Upvalue 1 maps member names to methods or getter pointers; upvalue 2 is the class name.
static int get_member(lua_State *L)
{
    lua_settop(L, 2);
    lua_pushvalue(L, 2);
    int type = lua_rawget(L, FIRST_UPVALUE);
    if (type == TYPE_LIGHT_USERDATA) {
        GameFunction getter = (GameFunction)lua_touserdata(L, 3);
        lua_settop(L, 1);
        return call_game(L, getter);
    }
    if (type != 0) return 1;
    const char *name = lua_tolstring(L, 2, NULL);
    return luaL_error(L, "%s has no member '%s'", lua_tolstring(L, FIRST_UPVALUE - 1, NULL), name ? name : "?");
}

// __newindex. Upvalue 1 maps member names to setter pointers; upvalue 2 is the class name.
static int set_member(lua_State *L)
{
    lua_settop(L, 3);
    lua_pushvalue(L, 2);
    if (lua_rawget(L, FIRST_UPVALUE) == TYPE_LIGHT_USERDATA) {
        GameFunction setter = (GameFunction)lua_touserdata(L, 4);
        lua_settop(L, 3);
        lua_rotate(L, 2, 1);
        lua_settop(L, 2);
        return call_game(L, setter);
    }
    const char *name = lua_tolstring(L, 2, NULL);
    return luaL_error(L, "%s has no member '%s' that can be set", lua_tolstring(L, FIRST_UPVALUE - 1, NULL), name ? name : "?");
}

// Wraps coroutine.resume and coroutine.close to track the running coroutine. Upvalue 1 is the original function.
static int enter_coroutine(lua_State *L)
{
    Guard *guard = guard_of(L);
    lua_State *coroutine = lua_tothread(L, 1);
    // Lua leaves hooks disabled in a coroutine that a hook has aborted, so nothing could stop its __close handlers.
    if (coroutine && lua_status(coroutine) > STATUS_YIELD && lua_gethook(coroutine)) {
        lua_pushboolean(L, 0);
        lua_pushstring(L, "the coroutine exceeded its time limit");
        return 2;
    }
    lua_pushvalue(L, FIRST_UPVALUE);
    lua_rotate(L, 1, 1);
    if (coroutine) guard->running = coroutine;
    int status = lua_pcallk(L, lua_gettop(L) - 1, ALL_RESULTS, 0, 0, NULL);
    guard->running = L;
    if (status != 0) return lua_error(L);
    return guard->expired ? raise_timeout(L) : lua_gettop(L);
}

static int add_traceback(lua_State *L)
{
    const char *message = lua_tolstring(L, 1, NULL);
    luaL_traceback(L, L, message ? message : "the error value is not a string", 1);
    return 1;
}

lua_State *vorn_script_open(size_t max_memory)
{
    Guard *guard = calloc(1, sizeof(Guard));
    if (!guard) return NULL;
    guard->max_memory = max_memory;
    guard->in_game = 1;
    guard->thread = pthread_self();
    pthread_getcpuclockid(guard->thread, &guard->clock);
    lua_State *L = lua_newstate(allocate, guard);
    if (!L) {
        free(guard);
        return NULL;
    }
    guard->running = L;
    *(Guard **)((char *)L - sizeof(void *)) = guard;
    struct sigaction action = { .sa_handler = on_signal, .sa_flags = SA_RESTART | SA_ONSTACK };
    sigaction(SIGUSR2, &action, NULL);
    return L;
}

void vorn_script_close(lua_State *L)
{
    Guard *guard = guard_of(L);
    if (active_guard == guard) active_guard = NULL;
    lua_close(L);
    free(guard);
}

// Starts a call: pushes the traceback handler and the function with this registry reference. Returns 0 if the stack is full.
int vorn_script_begin(lua_State *L, int function)
{
    if (!lua_checkstack(L, 32)) return 0;
    lua_pushcclosure(L, add_traceback, 0);
    lua_rawgeti(L, REGISTRY, function);
    return 1;
}

// Call after vorn_script_begin and pushing the arguments; results is 0 or 1. Returns 0, or nonzero with an error and traceback
// on the stack. A result is left on top of the traceback handler: popping both is cheaper than moving the result.
int vorn_script_call(lua_State *L, int arguments, int results)
{
    Guard *guard = guard_of(L);
    int in_game = guard->in_game;
    lua_State *running = guard->running;
    int is_outermost = guard->call == 0;
    if (is_outermost) {
        active_guard = guard;
        guard->expired = 0;
        guard->last_call = guard->last_call == 0x7fffffff ? 1 : guard->last_call + 1;
        guard->call = guard->last_call;
    }
    guard->in_game = 0;
    guard->running = L;
    int status = lua_pcallk(L, arguments, results, -arguments - 2, 0, NULL);
    guard->running = running;
    guard->in_game = in_game;
    if (status != 0) lua_rotate(L, -2, 1);
    if (status != 0 || results == 0) lua_settop(L, -2);
    if (is_outermost) {
        guard->call = 0;
        guard->expired = 0;
    }
    return status;
}

// CPU time used by the script thread, in milliseconds; less than wall time on a busy machine. Callable from any thread.
long long vorn_script_time(Guard *guard)
{
    struct timespec time = { 0 };
    clock_gettime(guard->clock, &time);
    return time.tv_sec * 1000LL + time.tv_nsec / 1000000;
}

// Aborts the call with this serial number if it is still running. Callable from any thread.
void vorn_script_expire(Guard *guard, int call)
{
    if (guard->call != call) return;
    guard->expired = 1;
    pthread_kill(guard->thread, SIGUSR2);
}

lua_CFunction vorn_script_method(void) { return method; }
lua_CFunction vorn_script_get(void) { return get_member; }
lua_CFunction vorn_script_set(void) { return set_member; }
lua_CFunction vorn_script_enter(void) { return enter_coroutine; }
