using Vorn.Core;
using Vorn.Engine.Headless;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>A headless game whose package contains the test's tables, unencrypted.</summary>
sealed class TableStage : IDisposable
{
    readonly MemoryFiles package = TablePackage.With();

    public TableStage()
    {
        Game = new GameStage(setup => setup with { Package = package });
        LoadResPolicy.SetPolicy(4);
        AES.NeedAES = false;
        Md5.NeedMD5 = false;
    }

    public GameStage Game { get; }

    public void Put(Message table) => package.Put(table);

    public void Put(string name, byte[] content) => package.PutTable(name, content);

    /// <summary>Steps the game and the table loader until the condition holds; fails on timeout.</summary>
    public void StepUntil(Func<bool> condition) => Game.StepUntil(() =>
    {
        ExlDataManger.Instance.Update();
        return condition();
    });

    /// <summary>Calls a table wrapper's load method and steps until the table has loaded.</summary>
    public void Load(Action<Action<bool>> load)
    {
        var loaded = false;
        load(finish => loaded = finish);
        StepUntil(() => loaded);
    }

    public void Dispose() => Game.Dispose();
}
