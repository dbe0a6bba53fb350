/*
 * Sets up actors that move on a small navigation field and runs frames for them. The constructor
 * steps the game once and then supplies the field; AddPlayer and AddMonster register an actor at
 * Start and pass it to Add, which equips it and runs a frame. Step updates all added actors around
 * each game frame, so an actor that was not added would miss its updates. The extensions below
 * read states and send moves in the tests' terms.
 */
using System.Numerics;
using Vorn.Core;

namespace Vorn.Game.Tests;

/// <summary>Registered actors with bare models, on a field with a rock in the middle.</summary>
sealed class MotionStage : IDisposable
{
    public const float Speed = 5, Frame = 1 / 60f;

    /// <summary>
    /// Lies off the middle of the field, so that a move to the opposite corner has to go round the
    /// rock.
    /// </summary>
    public static readonly Vector3 Start = new(5, 1, -5);

    readonly List<Actor> actors = [];

    /// <summary>
    /// A game passed in is taken over: Dispose ends it along with the stage.
    /// </summary>
    public MotionStage(GameStage? game = null)
    {
        Game = game ?? new GameStage();
        Game.Step();
        NavmeshManager.Instance.NavFinish("field", new NavmeshVOData { serializer = NavmeshManagerTests.Field });
    }

    public GameStage Game { get; }

    public Actor AddPlayer(EntityVO? entity = null) => Add(ActorManager.Instance.CreatePlayer(1, null, Start, 0), true, entity);

    /// <summary>
    /// Ids begin at 2 because the player has 1, and they grow with the number of actors added.
    /// </summary>
    public Actor AddMonster(EntityVO? entity = null, bool withModel = true) =>
        Add(ActorManager.Instance.CreateMonster((uint)actors.Count + 2, null, Start, 0), withModel, entity);

    /// <summary>Runs frames: first the actors' updates, then the components', as in the game.</summary>
    public void Step(float seconds = Frame)
    {
        // Rounding keeps a float error from losing a frame: 0.2 seconds give 12 frames. Less than
        // half a frame gives none.
        for (var frames = MathF.Round(seconds / Frame); frames > 0; frames--)
        {
            foreach (var actor in actors) actor.Update();
            Game.Step(Frame);
            foreach (var actor in actors) actor.LateUpdate();
        }
    }

    /// <summary>
    /// Steps through this class, so the actors are updated during the wait too.
    /// </summary>
    public void StepUntil(Func<bool> condition) => Game.StepUntil(condition, () => Step());

    public void Dispose() => Game.Dispose();

    /// <summary>
    /// The queued model is dropped and the speeds are set before the bare model starts. The closing
    /// Step also moves actors added earlier on by one frame.
    /// </summary>
    public Actor Add(Actor actor, bool withModel, EntityVO? entity)
    {
        ActorManager.Instance.RemoveEntityCreateRequest(actor);
        actor.ActData.MoveSpeed = Speed;
        actor.ActData.RushSpeed = 2 * Speed;
        if (withModel) MotionContent.GiveModel(actor, entity);
        actors.Add(actor);
        Step();
        return actor;
    }
}

static class MotionExtensions
{
    /// <summary>
    /// Needs an actor with a model; without a state control it throws.
    /// </summary>
    public static ECharactorStateECont State(this Actor actor) => actor.ActStateControl!.currentState;

    /// <summary>Returns the index of the group that the current state plays, or -1.</summary>
    public static int PlayingGroup(this Actor actor) => Enumerable.Range(0, 8)
        .FirstOrDefault(index => actor.ActStateControl!.GetBaseGroupByIndex(actor.State(), index) is { IsKnock: true }, -1);

    /// <summary>
    /// The offset counts from the position at the time of the call. The move is only queued, so it
    /// begins with a later update.
    /// </summary>
    public static void MoveBy(this Actor actor, Vector3 offset, BaseDelegate? onArrival = null) =>
        actor.EnqueueCommand(new MoveMotionCommand(0) { basePos = actor.Pos, deltaPos = offset, callback = onArrival });

    /// <summary>
    /// Compares the full distance, so a wrong height fails as well.
    /// </summary>
    public static void AssertAt(this Actor actor, Vector3 expected, float tolerance = 0.01f) =>
        Assert.True(Vector3.Distance(expected, actor.Pos) <= tolerance, $"Expected {expected}, but the actor is at {actor.Pos}.");
}
