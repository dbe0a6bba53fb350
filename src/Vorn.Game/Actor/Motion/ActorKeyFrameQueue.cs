using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// An actor's pending commands. A pass deals only the newest due command and drops the older ones, so that an actor that is
/// rarely updated catches up in one step. Key motions are never dropped.
/// </summary>
public sealed class ActorKeyFrameQueue(Actor actor)
{
    readonly Queue<IBaseMotionCommand> baseCommandQueue = [];
    readonly MotionCommandPool pool = Shared.Of<MotionCommandPool>();

    internal bool IsEmpty => baseCommandQueue.Count == 0;

    public static bool IsKeyMotion(IBaseMotionCommand command) => command.baseMotionType is EBaseMotionType.Die
        or EBaseMotionType.Relive or EBaseMotionType.Teleport or EBaseMotionType.Collect or EBaseMotionType.KnockIndex;

    public void EnterKeyFrame<T>(T keyFrame) where T : struct, IBaseMotionCommand => EnterKeyFrame(pool.Rent(keyFrame));

    public void EnterKeyFrame(IBaseMotionCommand keyFrame) => baseCommandQueue.Enqueue(keyFrame);

    public void Update()
    {
        if (IsEmpty) return;
        var now = App.Current.Clock.Time;
        IBaseMotionCommand? last = null;
        SkillIndexMotionCommand? ownSkill = null;
        while (baseCommandQueue.TryPeek(out var head) && head.ClientTime <= now)
        {
            baseCommandQueue.Dequeue();
            // A trigger accompanies a cast and is no motion of this actor, so neither may displace the other.
            if (head.baseMotionType == EBaseMotionType.TriggerSkill)
            {
                DealCommand(head);
                pool.Return(head);
                continue;
            }
            if (head.baseMotionType == EBaseMotionType.Hurt && ownSkill == null && last != null && SurvivesHurt(last))
            {
                DealCommand(last);
            }
            pool.Return(last);
            last = head;
            if (IsKeyMotion(last)) break;
            if (last.baseMotionType == EBaseMotionType.SkillIndex && actor.ActData.IsPlayer)
            {
                ownSkill = MotionCommandPool.Unbox<SkillIndexMotionCommand>(last);
            }
        }
        if (last == null) return;
        // The server already knows of the player's cast, so a hurt in the same pass must not cancel it.
        if (last.baseMotionType == EBaseMotionType.Hurt && ownSkill is { } skill)
        {
            pool.Return(last);
            last = pool.Rent(skill);
        }
        DealCommand(last);
        pool.Return(last);
    }

    public void DealCommand(IBaseMotionCommand command) => actor.SimulateCmd(command);

    /// <summary>
    /// Returns whether the command is dealt before a hurt instead of being dropped. The actor may not even flinch, and the server
    /// doesn't repeat itself: dropping one would hide a cast and its warning, or let a walk go on that has ended.
    /// </summary>
    static bool SurvivesHurt(IBaseMotionCommand command) =>
        command.baseMotionType is not (EBaseMotionType.Hurt or EBaseMotionType.SkillIndex);
}
