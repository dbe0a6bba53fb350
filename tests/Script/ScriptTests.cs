/*
 * Runs short Lua scripts in a ScriptRuntime and checks what they print, which errors they raise
 * and what memory they leave behind. The constructor connects the runtime to three in-memory
 * collections: scripts are read from files, print appends to printed, and errors of callbacks go
 * to reported. xUnit builds a new instance for each test case, so the collections start empty and
 * Dispose ends the runtime after each one. Many tests run a second script after a failure to prove
 * that the same runtime still works.
 */
namespace Vorn.Script.Tests;

public sealed class ScriptTests : IDisposable
{
    /// <summary>
    /// One print call adds one entry, with tabs between its values. Nothing clears the list, so an
    /// assertion on it covers the output of all scripts that the test has run.
    /// </summary>
    readonly List<string> printed = [], reported = [];
    readonly Dictionary<string, string> files = [];
    readonly ScriptRuntime runtime;

    public ScriptTests()
    {
        // A name missing from files is read as null, which stands for a script that does not
        // exist. The memory limit 32 << 20 is 33,554,432 bytes.
        runtime = new ScriptRuntime(new ScriptOptions
        {
            Read = name => files.TryGetValue(name, out var text) ? System.Text.Encoding.UTF8.GetBytes(text) : null,
            Print = printed.Add,
            Report = reported.Add,
            MaxMemory = 32 << 20,
            CallTimeout = TimeSpan.FromSeconds(20),
        });
        // The scripts below name Hero, Mood and Purse, so the binding has to be in place before
        // the first Run.
        ScriptBinding.AddTo(runtime);
    }

    public void Dispose() => runtime.Dispose();

    /// <summary>
    /// Two results need some arithmetic. Rate passes "hero" and uint.MaxValue, and 4 + 4294967295 =
    /// 4294967299, whose low 32 bits are the expected 3. The purse earns 2 and is tripled to 6, and
    /// the list holds it twice beside an empty one: 6 + 0 + 6 = 12, which also shows that the
    /// changes made by the script reach the struct.
    /// </summary>
    [Theory]
    [InlineData("Hero('Li'):Greet('Wu')", "Li bows to Wu")]
    [InlineData("Hero('Li').Level", "1")]
    [InlineData("Hero('Li', 5).Level", "5")]
    [InlineData("Hero('Li').Id", "-9223372036854775807")]
    [InlineData("Hero('Li'):Strike(3)", "by number 3")]
    [InlineData("Hero('Li'):Strike('axe')", "by text axe")]
    [InlineData("Hero('Li'):Strike(Hero('Wu'), 4)", "at  x4")]
    [InlineData("Hero('Li'):Strike(Hero('Wu'))", "at  x2")]
    [InlineData("Hero('Li'):Step({ x = 1, y = 2, z = 3 }, 0.5).z", "3.5")]
    [InlineData("Hero.Sum({ 1, 2, 39 })", "42")]
    [InlineData("table.concat(Hero.Sorted({ 'b', 'a' }), ' ')", "a b")]
    [InlineData("#Hero.Sorted({ 'b', nil, 'a' })", "3")]
    [InlineData("Hero.Spell({ b = 2.5, a = 'x', [1] = 3 })", "[1, 3] [a, x] [b, 2.5]")]
    [InlineData("Hero.Rate(function(name, level) return #name + level end)", "3")]
    [InlineData("Mood.Angry", "7")]
    [InlineData(
        "(function() local p = Purse() p:Earn(2) p.Coins = p.Coins * 3 return Hero.Count({ p, Purse(), p }) end)()", "12")]
    [InlineData("Hero.Echo(nil)", "nil")]
    [InlineData("Hero.Echo('文')", "文")]
    [InlineData("#Hero.Echo({ 1, 2 })", "2")]
    public void Bound_members_are_accessible_from_scripts(string expression, string expected)
    {
        runtime.Run($"print({expression})", "test");
        Assert.Equal([expected], printed);
    }

    [Fact]
    public void Object_identity_is_preserved_even_after_garbage_collection()
    {
        // Set from C#, so the script's two reads of Hero.Last must give equal values, while a
        // newly made hero with the same name must differ.
        Hero.Last = new Hero("Li");
        runtime.Run(
            "first = Hero.Last; print(first == Hero.Last, Hero.Last == Hero('Li')); first.Mood = Mood.Angry; first = nil",
            "test");
        // The script has dropped its own reference, so now only the static property keeps the hero
        // alive. Reading Mood as 7 afterwards proves that the script gets the same object again
        // and not a fresh copy.
        runtime.Collect();
        runtime.Run("print(Hero.Last.Mood); Hero.Last = nil", "test");
        Assert.Equal(["true\tfalse", "7"], printed);
        Assert.Null(Hero.Last);
    }

    [Fact]
    public void Objects_are_released_when_no_script_references_them()
    {
        runtime.Run("for i = 1, 100000 do local hero = Hero('Li') end", "test");
        runtime.Collect();
        // Without the collection the count could still include heroes that Lua has not yet swept.
        // It must be exactly zero, so a single leaked object among the 100,000 fails the test.
        Assert.Equal(0, runtime.Objects.Count);
    }

    /// <summary>
    /// The table has 35 entries, at the indexes 1, 2, 4 and so on up to 1 &lt;&lt; 34, yet #
    /// reports a length above 1 &lt;&lt; 30. Sum needs an int[], and an array of that length would
    /// take gigabytes, so the conversion has to fail with an error that pcall can catch.
    /// </summary>
    [Fact]
    public void A_list_of_a_few_scattered_entries_is_refused()
    {
        // Lua finds the end of such a table by doubling the index until an entry is missing.
        runtime.Run(
            """
            local entries = ""
            for i = 0, 34 do entries = entries .. "[1 << " .. i .. "] = 1," end
            local list = load("return {" .. entries .. "}")()
            print(#list > 1 << 30, pcall(Hero.Sum, list))
            """,
            "test");
        // The tab after false requires that an error message follows, but its wording is left
        // open.
        Assert.StartsWith("true\tfalse\t", Assert.Single(printed));
    }

    // Sandbox escape attempts: each script must fail or print only false.
    [Theory]
    [InlineData("io.open('/etc/passwd')")]
    [InlineData("os.execute('true')")]
    [InlineData("os.remove('x')")]
    [InlineData("os.rename('x', 'y')")]
    [InlineData("os.getenv('HOME')")]
    [InlineData("os.exit()")]
    [InlineData("os.tmpname()")]
    [InlineData("dofile('/etc/passwd')")]
    [InlineData("loadfile('/etc/passwd')")]
    [InlineData("package.loadlib('libc.so.6', '*')")]
    [InlineData("require('io').open('x')")]
    [InlineData("require('/etc/passwd')")]
    [InlineData("require('../secret')")]
    [InlineData("debug.getregistry()")]
    [InlineData("debug.sethook()")]
    [InlineData("debug.getupvalue(print, 1)")]
    [InlineData("string.dump(print)")]
    [InlineData("('').dump(function() end)")]
    [InlineData("assert(load('\\27Lua', 'x', 'b'))")]
    [InlineData("assert(load('\\27Lua', 'x', 'bt'))")]
    [InlineData("assert(load(function() return '\\27Lua' end))")]
    [InlineData("setmetatable({}, { __gc = function() end })")]
    [InlineData("getmetatable(Hero('Li')).__gc()")]
    [InlineData("setmetatable(Hero('Li'), {})")]
    [InlineData("setmetatable(Hero, {})")]
    [InlineData("Hero('Li').GetType()")]
    [InlineData("Hero('Li').Level = 9")]
    [InlineData("Hero.Greet({}, 'x')")]
    [InlineData("Hero('Li').Greet({}, 'x')")]
    [InlineData("Hero('Li').Greet(print, 'x')")]
    [InlineData("Secret.Word()")]
    [InlineData("coroutine.resume(1)")]
    public void Scripts_cannot_escape_the_sandbox(string attempt)
    {
        // Each attempt has to end in a ScriptError; one that returned normally would fail here,
        // whatever it printed. The prefix \27Lua marks a precompiled chunk, so those cases check
        // that load accepts source text only, also when the mode asks for binary or the chunk
        // comes from a function.
        Assert.Throws<ScriptError>(() => runtime.Run(attempt, "test"));
        // The single "2" shows two things: the runtime still works, and the attempt itself printed
        // nothing.
        runtime.Run("print(1 + 1)", "test");
        Assert.Equal(["2"], printed);
    }

    [Theory]
    [InlineData("while true do end")]
    [InlineData("while true do pcall(function() while true do end end) end")]
    [InlineData("local function again() xpcall(again, again) end while true do again() end")]
    [InlineData("while true do coroutine.wrap(function() while true do end end)() end")]
    [InlineData("while true do coroutine.resume(coroutine.create(function() while true do end end)) end")]
    [InlineData("while true do Hero.Rate(function() while true do end end) end")]
    [InlineData("local tail tail = function() return tail() end tail()")]
    [InlineData("local all = {} while true do all[#all + 1] = ('x'):rep(100000) .. #all end")]
    [InlineData("local text = 'x' while true do text = text .. text end")]
    [InlineData("local function deep() return 1 + deep() end deep()")]
    [InlineData("local function deep() return 1 + Hero.Rate(deep) end deep() error('it came back')")]
    [InlineData("local co = coroutine.create(function() local x <close> = setmetatable({}, "
        + "{ __close = function() while true do end end }) coroutine.yield() end) coroutine.resume(co) coroutine.close(co)")]
    [InlineData("local main = coroutine.running() "
        + "coroutine.wrap(function() pcall(coroutine.close, main) while true do end end)()")]
    [InlineData("while true do string.rep('', 1 << 60) string.rep('', 1 << 60, '') end")]
    [InlineData("table.move({}, 1, 1 << 60, 2)")]
    [InlineData("table.insert(setmetatable({}, { __len = function() return 1 << 60 end }), 1, 0)")]
    [InlineData("table.remove(setmetatable({}, { __len = function() return 1 << 60 end }), 1)")]
    [InlineData("table.concat(setmetatable({}, { __index = table.concat }), '', 1, 1 << 60)")]
    public void Runaway_script_is_aborted_and_the_next_call_runs(string endless)
    {
        // Short, because most cases end only when the time is up. Others may hit the memory or
        // stack limit first: the text that doubles from one character reaches the full 32 MiB
        // after 25 rounds. The assertion accepts a ScriptError for whichever limit comes first.
        runtime.CallTimeout = TimeSpan.FromMilliseconds(100);
        Assert.Throws<ScriptError>(() => runtime.Run(endless, "test"));
        // The limit must be raised before the next script, whose million additions could otherwise
        // be cut off on a slow machine.
        runtime.CallTimeout = TimeSpan.FromSeconds(20);
        // Frees what the aborted script had allocated, so that the next one has room under the
        // memory limit.
        runtime.Collect();
        runtime.Run("local sum = 0 for i = 1, 1000000 do sum = sum + i end print(sum)", "test");
        Assert.Equal(["500000500000"], printed);
    }

    [Fact]
    public void Close_handlers_run_unless_the_coroutine_was_aborted()
    {
        runtime.CallTimeout = TimeSpan.FromMilliseconds(100);
        // co is a global, so it outlives this script and the next Run can still reach it. The
        // first coroutine waits in yield, and closing it runs its handler: "closed", then "true".
        // The second never yields, so the time limit aborts it along with the whole script.
        const string script = """
            local function start(body, close)
              co = coroutine.create(function() local x <close> = setmetatable({}, { __close = close }) body() end)
              coroutine.resume(co)
            end
            local function forever() while true do end end
            start(coroutine.yield, function() print("closed") end)
            print(coroutine.close(co))
            start(forever, forever)
            """;
        Assert.Throws<ScriptError>(() => runtime.Run(script, "test"));
        // Closing the aborted coroutine must report false without running its handler, which would
        // loop forever. The inner parentheses keep only the first result and drop the error value.
        runtime.Run("print((coroutine.close(co)))", "test");
        Assert.Equal(["closed", "true", "false"], printed);
    }

    // The list holds 1 to 3000, which takes the replacements several steps to move.
    [Theory]
    [InlineData("table.move(list, 1, 3000, 3)", "#list == 3002 and list[2] == 2 and rises(3, 3002, 1)")]
    [InlineData("table.move(list, 3, 3000, 1)", "#list == 3000 and rises(1, 2998, 3)")]
    [InlineData("list = table.move(list, 2, 2049, 1, {})", "#list == 2048 and rises(1, 2048, 2)")]
    [InlineData("table.insert(list, 1, 0) table.insert(list, 3002, 3001) table.insert(list, 3002)", "rises(1, 3003, 0)")]
    [InlineData("x = table.remove(list, 1) + table.remove(list)", "x == 3001 and #list == 2998 and rises(1, 2998, 2)")]
    [InlineData("x = table.remove({}, 0) or table.remove(list, 3001)", "x == nil and #list == 3000")]
    [InlineData("x = pcall(table.insert, list, 3002, 0) or pcall(table.remove, list, 0)", "not x and rises(1, 3000, 1)")]
    [InlineData("x = ('ab'):rep(2, '-') .. (''):rep(3, '+')", "x == 'ab-ab++'")]
    public void Replaced_library_functions_keep_their_behaviour(string statement, string condition)
    {
        // rises(first, last, start) is true if list[first] equals start and each further entry is
        // one higher. In the first case 1 to 3000 move up by two places, so the entries 3 to 3002
        // hold 1 to 3000 while 1 and 2 stay. Source and target overlap there, so a copy from the
        // front would overwrite entries before they are read.
        runtime.Run(
            $$"""
            local list = {}
            for i = 1, 3000 do list[i] = i end
            local function rises(first, last, start)
              for i = first, last do if list[i] ~= start + i - first then return false end end
              return true
            end
            {{statement}}
            print({{condition}})
            """,
            "test");
        Assert.Equal(["true"], printed);
    }

    [Fact]
    public void An_error_names_file_line_and_stack()
    {
        files["bag"] = "local bag = {}\nfunction bag.open()\n  Hero.Fail()\nend\nreturn bag";
        var error = Assert.Throws<ScriptError>(() => runtime.Run("local bag = require('bag')\nbag.open()", "main"));
        Assert.StartsWith("bag:3: InvalidOperationException: no sword\nstack traceback:", error.Message);
        Assert.Contains("main:2:", error.Message);
        Assert.Contains("There is no script 'shop'", Assert.Throws<ScriptError>(() => runtime.RunScript("shop")).Message);
        // The script is added only after the failed attempt. Getting a syntax error now, instead
        // of the missing script, shows that the runtime reads the name again and does not remember
        // the failure.
        files["shop"] = "x = = 1";
        Assert.StartsWith("shop:1:", Assert.Throws<ScriptError>(() => runtime.RunScript("shop")).Message);
    }

    [Fact]
    public void Scripts_that_require_each_other_are_refused_until_one_is_mended()
    {
        files["bag"] = "require('shop')";
        files["shop"] = "\nrequire('bag')";
        runtime.Run("print(pcall(require, 'bag'))", "main");
        files["shop"] = "return 'open'";
        // The failed round must not leave bag marked as loaded or loading. bag returns nothing, so
        // require gives true for it, while shop gives its own value.
        runtime.Run("print(require('bag'), require('shop'))", "main");
        Assert.Equal(["false\tshop:2: scripts require each other: bag > shop > bag", "true\topen"], printed);
    }

    [Fact]
    public void Runtime_survives_100000_failing_callbacks()
    {
        // Both ways to fail take turns: an even number calls error, an odd one fails in the
        // addition to nil.
        runtime.Run("function callback(n) if n % 2 == 0 then error('even') end return nil + n end", "test");
        var callback = runtime.FindFunction("callback")!;
        for (var i = 0; i < 100_000; i++)
        {
            // Begin has to succeed first, as it hands out the stack that takes the argument. Run
            // then returns false for a script error instead of throwing, and the error goes to
            // Report, which is why reported ends with one entry per round.
            Assert.True(callback.Begin(out var stack));
            stack.Push((long)i);
            Assert.False(callback.Run(stack, 1, 1));
        }
        Assert.Equal(100_000, reported.Count);
        // A last call from a script shows that the failures have not used up the runtime's stack
        // or damaged the function.
        runtime.Run("print(pcall(callback, 2))", "test");
        Assert.Equal(["false\ttest:1: even"], printed);
    }

    [Fact]
    public void Script_function_has_one_wrapper_and_is_released()
    {
        runtime.Run("handler = function() end table = { other = handler }", "test");
        // The global and the table field hold the same Lua function, so both lookups must return
        // the same C# object.
        Assert.Same(runtime.FindFunction("handler"), runtime.FindTable("table")!.FindFunction("other"));
        Assert.Null(runtime.FindFunction("missing"));
        var before = runtime.Memory;
        for (var i = 0; i < 20; i++)
        {
            runtime.Run("for i = 1, 10000 do Hero.Rate(function() return i end) end", "test");
            // The order matters. The first two calls let .NET find the unused wrappers and finish
            // their finalizers; only then can the Lua collector free the functions that the
            // wrappers kept alive.
            GC.Collect();
            GC.WaitForPendingFinalizers();
            runtime.Collect();
        }
        // The loop hands 200,000 functions to C#. The allowance of 3,000,000 bytes is 15 bytes for
        // each, less than a Lua closure needs, so keeping them all would exceed it.
        Assert.InRange(runtime.Memory, 0, before + 3_000_000);
    }
}
