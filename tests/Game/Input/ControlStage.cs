using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>A connected game in a running map: a player with a bare model, on a field with a rock in the middle.</summary>
sealed class ControlStage : IDisposable
{
    public const int Node = 7;
    public const float Speed = 5;

    public static readonly Vector3 Start = new(5, 1, -5), NodePos = new(5, 1, 5);

    public ControlStage(params Message[] tables)
    {
        Maps = new MapStage(tables);
        Maps.SetNodes(MapStage.Valley, $$""" "virtualPointArray": [{ "id": {{Node}}, "position": [5, 1, 5] }] """);
        Maps.Enter(MapStage.Valley);
        NavmeshManager.Instance.NavFinish("field", new NavmeshVOData { serializer = NavmeshManagerTests.Field });
        Embody(Player);
        Player.Pos = Start;
        Step();
    }

    public MapStage Maps { get; }

    public Actor Player => Maps.Player;

    public Actor AddOtherPlayer(uint uid, Vector3 pos) => Embody(ActorManager.Instance.CreatePlayerHero(uid, null, pos, 0));

    public void Step(float seconds = 1 / 60f) => Maps.Game.Stage.Step(frames: (int)MathF.Round(seconds * 60));

    public void StepUntil(Func<bool> condition) => Maps.Game.Stage.StepUntil(condition);

    /// <summary>Returns the messages of a type that have reached the server, after allowing time for delivery.</summary>
    public T[] Sent<T>(EProtocol? id = null) where T : Message, new()
    {
        Maps.Game.Step();
        return Maps.Sent<T>(id);
    }

    public void Dispose() => Maps.Dispose();

    static Actor Embody(Actor actor)
    {
        actor.ActData.MoveSpeed = Speed;
        actor.ActData.RushSpeed = 2 * Speed;
        return MotionContent.Embody(actor);
    }
}
