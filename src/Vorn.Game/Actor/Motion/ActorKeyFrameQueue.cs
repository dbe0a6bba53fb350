namespace Vorn.Core;

/// <summary>Stand-in: holds an actor's commands until they are due.</summary>
public sealed class ActorKeyFrameQueue
{
    public ActorKeyFrameQueue(Actor actor) { }

    public void EnterKeyFrame(IBaseMotionCommand keyFrame) { }

    public void Update() { }
}
