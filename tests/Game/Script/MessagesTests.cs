/*
 * Checks that the Lua scripts encode and decode protocol messages exactly as the C# codec does,
 * and that bad input ends in a ScriptError. The constructor boots the game to the login screen,
 * has the scripts load the message definitions and defines the Lua function `again`, which decodes
 * a buffer and encodes the result. PassThrough calls that function from C#, so the tests can
 * compare the bytes or catch the error.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine.Headless;
using Vorn.Oracle;
using Vorn.Protocol;
using Vorn.Script;

namespace Vorn.Game.Tests;

public sealed class MessagesTests : IDisposable
{
    readonly GameStage stage;
    readonly ScriptRuntime runtime;

    public MessagesTests()
    {
        // Walks up from the test binaries to the folder holding Vorn.slnx. The build must already
        // have written out/pb/messages.pb there, or the constructor fails.
        var root = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(root.FullName, "Vorn.slnx"))) root = root.Parent!;
        var package = new MemoryFiles("/package");
        package.Put("assets/res/pb/messages.pb", File.ReadAllBytes(Path.Combine(root.FullName, "out", "pb", "messages.pb")));
        stage = new GameStage(setup => setup with { Package = package });
        stage.BootToLogin();
        runtime = LuaManager.Instance.Runtime!;
        runtime.Run(
            """
            StaticModuleFunc.GetProtoPBBytes("messages", function(name, buffer) Messages.Load(buffer) loaded = name end)
            function again(name, buffer) return Messages.Encode(name, Messages.Decode(name, buffer)) end
            """,
            "test");
        // The definitions arrive through a callback, so no test may use Messages before the script
        // has set `loaded`.
        stage.StepUntil(() => runtime.FindTable("_G")!["loaded"] is "messages");
    }

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Every_message_round_trips_through_the_scripts()
    {
        var samples = new Samples(seed: 3);
        // Mismatches are gathered rather than asserted one by one, so a failure names every
        // message and shape affected.
        var changed = new List<string>();
        foreach (var type in MessageTypes.All)
        {
            for (var shape = 0; shape < Samples.Shapes; shape++)
            {
                var bytes = MessageCodec.Encode(samples.Make(type, shape));
                if (!bytes.SequenceEqual(PassThrough(type.Name, bytes))) changed.Add($"{type.Name} {shape}");
            }
        }
        Assert.Empty(changed);
    }

    [Fact]
    public void Absent_fields_read_as_their_defaults()
    {
        runtime.Run(
            """
            local empty = Messages.Decode("AuthRsp", Messages.Encode("AuthRsp", {}))
            assert(empty.errCode == 0 and empty.session == "" and #empty.rolelist == 0)
            local counters = Messages.Decode("DupPropInitRsp", Messages.Encode("AuthRsp", {})).prop
            assert(counters.dupPhase == 0 and #counters.playCount == 0)
            """,
            "test");
        Assert.Throws<ScriptError>(() => runtime.Run("Messages.Encode('AuthRsp', { rolelist = { 5 } })", "test"));
        Assert.Throws<ScriptError>(() => runtime.Run("Messages.Encode('NoSuchMessage', {})", "test"));
        // The keys are powers of two with gaps between them. Lua's length operator may then report
        // 8192 for these 14 entries, so the encoder must refuse the table instead of trusting that
        // length.
        const string Scattered = "{ [1] = {}, [2] = {}, [4] = {}, [8] = {}, [16] = {}, [32] = {}, [64] = {}, [128] = {}, "
            + "[256] = {}, [512] = {}, [1024] = {}, [2048] = {}, [4096] = {}, [8192] = {} }";
        Assert.Throws<ScriptError>(() => runtime.Run($"Messages.Encode('AuthRsp', {{ rolelist = {Scattered} }})", "test"));
        // Both bytes have the continuation bit set, so the input ends inside a varint.
        Assert.Throws<ScriptError>(() => PassThrough(nameof(AuthRsp), [0xFF, 0xFF]));
    }

    [Fact]
    public void A_short_message_cannot_fill_the_scripts_memory()
    {
        // The bytes form 240,000 pairs of 0x0A and 0: field 1 with a length of zero. Two bytes of
        // input thus ask for a whole new record in script memory.
        var records = new byte[480_000];
        for (var i = 0; i < records.Length; i += 2) records[i] = 0x0A;
        // The long limit keeps a timeout from ending the call before the memory limit does.
        runtime.CallTimeout = TimeSpan.FromMinutes(10);
        var error = Assert.Throws<ScriptError>(() => PassThrough(nameof(FuncECont_Assemble), records));
        Assert.Contains("doesn't fit", error.Message);
    }

    byte[] PassThrough(string name, byte[] message)
    {
        var buffer = new ByteArray(message);
        var again = runtime.FindFunction("again")!;
        Assert.True(again.Begin(out var stack));
        stack.Push(name);
        stack.Push((object)buffer);
        // A failed Run returns false and leaves its message in the stage's errors; rethrowing the
        // last one lets tests assert on ScriptError.
        if (!again.Run(stack, 2, 1)) throw new ScriptError(stage.Errors.Last());
        return again.Result(stack, static (values, index) => values.Object<ByteArray>(index))!.Data;
    }
}
