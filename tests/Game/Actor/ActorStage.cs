using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>A running registry without the rest of the game. Tests mark a model as built by hand.</summary>
sealed class ActorStage : IDisposable
{
    public const uint PlayerUid = 100;

    /// <summary>Not the origin, which an actor's position treats as "none".</summary>
    public static readonly Vector3 Center = new(0, 1, 0);

    readonly TableStage tables = new();
    readonly List<string> posted = [];

    public ActorStage()
    {
        Registry.OnEnter();
        Game.Step(10);
    }

    public GameStage Game => tables.Game;

    public ActorManager Registry => ActorManager.Instance;

    public void Load(Action<Action<bool>> load, params Message[] containers)
    {
        foreach (var container in containers) tables.Put(container);
        tables.Load(load);
    }

    public void SetConstants(params (uint Id, string Text)[] constants)
    {
        var table = new ConstECont_Assemble();
        table.constEContList.AddRange(constants.Select(row => new ConstECont { id = row.Id, content = row.Text }));
        Load(ConstTable.LoadData, table);
    }

    /// <summary>Adds a main camera that looks at the center from 20 m.</summary>
    public void AddCamera()
    {
        var camera = Game.App.World.Create("camera").Add<Camera>();
        camera.Tag = Camera.MainTag;
        camera.Object.Transform.Position = new Vector3(0, 0, -20);
    }

    public Actor AddPlayer() => Registry.CreatePlayer(PlayerUid, null, Center, 0);

    public Actor AddOtherPlayer(uint uid, float distance = 1) => Registry.CreatePlayerHero(uid, null, At(distance), 0);

    public Actor AddMonster(uint uid, float distance = 1) => Registry.CreateMonster(uid, null, At(distance), 0);

    /// <summary>Runs frames of the registry.</summary>
    public void Step(double seconds = 0.1, int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            Game.Step(seconds);
            Registry.Update();
            Registry.LateUpdate();
        }
    }

    /// <summary>Returns the bus messages that the action posts, each as "name argument".</summary>
    public string[] Posts(Action action)
    {
        var messages = Enum.GetValues<ENotificationInfo>().Distinct().ToArray();
        posted.Clear();
        foreach (var message in messages) NotificationManager.Instance.AddMessage(message, Record);
        action();
        foreach (var message in messages) NotificationManager.Instance.RemoveMessage(message, Record);
        return [.. posted];
    }

    public void Dispose() => tables.Dispose();

    static Vector3 At(float distance) => Center + (Vector3.UnitX * distance);

    void Record(int id, object? argument) => posted.Add($"{(ENotificationInfo)id} {argument}".TrimEnd());
}
