using Vorn.Core;
using Vorn.Engine.Headless;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>A headless game whose package holds the tables that a test puts there, as plain files.</summary>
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

    /// <summary>Steps the game and its tables until something is true, for some seconds at most.</summary>
    public void StepUntil(Func<bool> reached) => Game.StepUntil(() =>
    {
        ExlDataManger.Instance.Update();
        return reached();
    });

    /// <summary>Loads a table by its wrapper.</summary>
    public void Load(Action<Action<bool>> load)
    {
        var loaded = false;
        load(finish => loaded = finish);
        StepUntil(() => loaded);
    }

    public void Dispose() => Game.Dispose();
}
