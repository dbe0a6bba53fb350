using CusProtobuf;
using Vorn.Core;
using Vorn.Engine.Headless;
using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>Calls between the scripts and the game, in both directions.</summary>
public sealed class FacadeTests : IDisposable
{
    readonly GameStage stage;
    readonly List<string> printed = [];

    public FacadeTests()
    {
        var package = new MemoryFiles("/package");
        package.Put("assets/res/exlfile/first.bytes", [1, 1, 1]);
        package.Put("assets/res/exlfile/second.bytes", [2]);
        package.Put("assets/Resources/deployment.json", """{"LongestScriptCall":2.5}"""u8.ToArray());
        stage = new GameStage(setup => setup with { Package = package });
        stage.BootToLogin();
    }

    public void Dispose() => stage.Dispose();

    /// <summary>Runs a script and returns the output printed so far.</summary>
    string Run(string script, int frames = 0)
    {
        var before = stage.Lines.Count;
        LuaManager.Instance.DoString(script);
        stage.Step(frames: frames);
        printed.AddRange(stage.Lines.Skip(before).Select(line => line.Text));
        return string.Join("|", printed);
    }

    [Fact]
    public void Requested_files_are_delivered_in_request_order()
    {
        var results = Run(
            """
            local function got(name) print(name) end
            StaticModuleFunc.GetExlContentBytes("first", function(name) print(name .. " a") end)
            StaticModuleFunc.GetExlContentBytes("second", got)
            StaticModuleFunc.GetExlContentBytes("first", function(name) print(name .. " b") end)
            StaticModuleFunc.GetExlContentBytes("first", nil)
            """,
            frames: 10);
        Assert.Equal(["first a", "first b"], results.Split('|').Where(line => line.StartsWith("first")));
        Assert.Contains("second", results);

        printed.Clear();
        Assert.Equal("", Run("StaticModuleFunc.GetExlContentBytes('third', print)"));
        StaticModuleFunc.Reset();
        Assert.DoesNotContain("third", Run("", frames: 10));
    }

    [Fact]
    public void Each_waiter_gets_its_own_table_when_a_callback_requests_a_loaded_one()
    {
        StaticModuleFunc.GetExlContentBytes("second", null);
        stage.Step(frames: 10);
        var delivered = new List<string>();
        void Record(string name, ByteArray bytes) => delivered.Add($"{name} {bytes.Data.Length}");
        StaticModuleFunc.GetExlContentBytes("first", (_, _) => StaticModuleFunc.GetExlContentBytes("second", Record));
        StaticModuleFunc.GetExlContentBytes("first", Record);
        stage.Step(frames: 10);
        Assert.Equal(["second 1", "first 3"], delivered);
    }

    [Fact]
    public void Scripts_reach_actors_and_their_records()
    {
        ActorManager.Instance.CreatePlayer(1, null, new(0, 5, 0), 0);
        ActorManager.Instance.CreateMonster(2, new PActorPropSet { fighterProp = new() { hp = 40 } }, new(3, -2, 4), 0);

        Assert.Equal("5.0|0.0|40|false|2|true", Run(
            """
            print(StaticModuleFunc.GetDistanceByGuid(1, 2))
            print(StaticModuleFunc.GetDistanceByGuid(1, 9))
            local monster = StaticModuleFunc.GetActorsByType(EActorType.Monster)[1]
            print(monster.HP)
            print(monster:IsBoss())
            local actors = StaticModuleFunc.GetActorManager()
            print(#actors:GetAllActor())
            actors:DestroyActor(actors.Player)
            actors:DestroyActor(2)
            print(#actors:GetAllActor() == 0 and StaticModuleFunc.GetPlayerActorInfo() == nil)
            """));
    }

    [Fact]
    public void Whole_number_that_a_script_posts_reaches_scripts_exactly_and_the_game_as_a_double()
    {
        const int Id = 9001;
        var heard = new List<object?>();
        NotificationManager.Instance.AddMessage(Id, (_, argument) => heard.Add(argument));
        Assert.Equal("9007199254740993|2.0|nil", Run(
            """
            local bus = NotificationManager.Instance
            bus:AddMessage(9001, function(_, argument) print(argument) end)
            bus:PostMessage(9001, 9007199254740993)
            bus:PostMessage(9001, 2.0)
            bus:PostMessage(9001)
            """));
        Assert.Equal([9007199254740992.0, 2.0, null], heard);
    }

    [Theory]
    [InlineData("SetLocalInfo(1, 'k', 3.7) print(StaticModuleFunc.GetLocalInfo(1, 'k'))", "3")]
    [InlineData("SetLocalInfo2(2, 'k', 1.5) print(StaticModuleFunc.GetLocalInfo(2, 'k'))", "1.5")]
    [InlineData("SetLocalInfo(3, 'k', '文') print(StaticModuleFunc.GetLocalInfo(3, 'k'))", "文")]
    [InlineData("SetLocalInfo(4, 'k', 1) print(StaticModuleFunc.GetLocalInfo(4, 'k'))", "nil")]
    [InlineData("GetLocalInfo(1, 'never') print(StaticModuleFunc.GetLocalInfo(1, 'never'))", "nil")]
    [InlineData(
        "SetPlayerPrefs('k', 'v') print(StaticModuleFunc.GetPlayerPrefs('k') .. StaticModuleFunc.GetPlayerPrefs('none'))", "v")]
    public void Values_stored_by_scripts_are_read_back_by_type(string call, string expected) =>
        Assert.Equal(expected, Run("StaticModuleFunc." + call));

    [Fact]
    public void Installation_sets_the_script_time_limit() =>
        Assert.Equal(2.5, LuaManager.Instance.Runtime!.CallTimeout.TotalSeconds);

    [Fact]
    public void Script_message_handlers_are_called_until_the_scripts_reset()
    {
        Run("""
            function heard(id, buffer) print("heard " .. id) end
            NetworkEventManager.Instance:RegisterEventHandler(502, heard)
            NetworkEventManager.Instance:RegisterEventHandler(502, heard)
            NetworkEventManager.Instance:RemoveEventHandler(502, heard)
            """);
        var message = MessageCodec.Encode(new SyncServerTimeRsp { serverTime = 5 });
        NetworkEventManager.Instance.InvokeCallBack(502, message);
        LuaManager.Instance.Reset();
        NetworkEventManager.Instance.InvokeCallBack(502, message);
        Assert.Single(stage.Lines, line => line.Text == "heard 502");
    }

    [Fact]
    public void Functions_defined_later_are_found_on_a_later_call()
    {
        var scripts = LuaManager.Instance;
        Assert.Null(scripts.LuaGetItemName);
        Assert.Null(scripts.GetLua("LuaDebugView"));
        Run("function GetExlItemName(id) return 'item ' .. id end LuaDebugView = { open = function() print('open') end }");
        Assert.NotNull(scripts.LuaGetItemName);
        scripts.GetLua("LuaDebugView")!.Call("open");
        Assert.Contains(stage.Lines, line => line.Text == "open");
        Run("function CommonGetExlData(table, key) return key - 8 end");
        Assert.Equal(("-1", -1, uint.MaxValue, -1f), (
            scripts.LuaGetCommonExlString!(1, 7), scripts.LuaGetCommonExlInt!(1, 7), scripts.LuaGetCommonExlUInt!(1, 7),
            scripts.LuaGetCommonExlFloat!(1, 7)));
    }

    [Fact]
    public void Script_error_reports_its_location_and_the_game_continues()
    {
        Run("local function deep() local bag bag.open() end\ndeep()");
        Assert.Contains(stage.Errors, error => error.StartsWith("text:1: ") && error.Contains("text:2: in main chunk"));
        stage.Step(frames: 3);
        Assert.EndsWith("|2", Run("print(1 + 1)"));
    }
}
