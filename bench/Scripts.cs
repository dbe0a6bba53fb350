/*
 * Loads the same Lua source into two runtimes and races them in both directions: a script calling
 * a C# method, and C# calling a script function. Each race yields a time ratio and an allocation
 * row.
 */
using NLua;
using Vorn.Script;

namespace Vorn.Bench;

public delegate int AddCallback(int a, int b);

/// <summary>The call target for both bindings.</summary>
[ForScripts]
public sealed class Adder
{
    /// <summary>
    /// Set by the script that Run executes and read back right after it, so that script must run
    /// first.
    /// </summary>
    public static AddCallback? Callback { get; set; }

    public int Add(int a, int b) => a + b;
}

/// <summary>Our generated binding against NLua, which uses the same Lua but finds members by reflection.</summary>
static class Scripts
{
    const int Calls = 1000;

    /// <summary>
    /// The loop sums 1 to calls, 500,500 for 1,000 calls, which fits the int parameters of Add.
    /// </summary>
    const string Source = """
        function run(calls)
          local adder, sum = adder, 0
          for i = 1, calls do sum = adder:Add(sum, i) end
          return sum
        end
        function add(a, b) return a + b end
        """;

    public static IEnumerable<Result> Run()
    {
        using var ours = new ScriptRuntime(new ScriptOptions());
#pragma warning disable CS0436 // This project's generated binding hides the game's, as intended.
        ScriptBinding.AddTo(ours);
#pragma warning restore CS0436
        // Here the script creates the adder itself, while the other runtime is handed an instance.
        ours.Run($"{Source}\nadder = Adder()\nAdder.Callback = add", "ours");
        using var theirs = new Lua();
        theirs["adder"] = new Adder();
        theirs.DoString(Source);

        var (ourRun, theirRun) = (ours.FindFunction("run")!, theirs.GetFunction("run"));
        var (ourAdd, theirAdd) = (Adder.Callback!, theirs.GetFunction("add"));
        // A limit of 0.25 means that our time may be at most a quarter of theirs.
        Race[] races =
        [
            new("1,000 calls from a script into the game", 0.25, () => RunOurs(ourRun), () => theirRun.Call(Calls)),
            new("1,000 calls from the game into a script", 0.35, () => CallOurs(ourAdd), () => CallTheirs(theirAdd)),
        ];
        // Results are yielded while both runtimes are still undisposed, which the functions
        // captured by the races need.
        foreach (var result in races.SelectMany(race => (race with { MustNotAllocate = true }).Run())) yield return result;
    }

    static void RunOurs(ScriptFunction run)
    {
        if (!run.Begin(out var stack)) return;
        stack.Push((long)Calls);
        run.Run(stack, 1, 0);
    }

    static void CallOurs(AddCallback add)
    {
        var sum = 0;
        for (var i = 1; i <= Calls; i++) sum = add(sum, i);
    }

    static void CallTheirs(LuaFunction add)
    {
        var sum = 0;
        // NLua returns an object array with Lua integers boxed as long, so the value is unboxed as
        // long before it is narrowed. A direct cast to int would throw.
        for (var i = 1; i <= Calls; i++) sum = (int)(long)add.Call(sum, i)[0];
    }
}
