namespace Vorn.Core;

/// <summary>Reusable boxes for queued commands. Steering queues one every frame, which must not make garbage.</summary>
sealed class MotionCommandPool
{
    /// <summary>Indexed by <see cref="EBaseMotionType"/>.</summary>
    readonly Stack<IBox>[] free = [.. Enum.GetValues<EBaseMotionType>().Select(static _ => new Stack<IBox>())];

    /// <summary>Copies a command out of a pooled or an ordinary box.</summary>
    public static T Unbox<T>(IBaseMotionCommand command) where T : struct, IBaseMotionCommand =>
        command is Box<T> box ? box.Command : (T)command;

    public IBaseMotionCommand Rent<T>(T command) where T : struct, IBaseMotionCommand
    {
        var box = free[(int)command.baseMotionType].TryPop(out var used) ? (Box<T>)used : new Box<T>();
        box.Command = command;
        return box;
    }

    /// <summary>Ignores anything that wasn't rented.</summary>
    public void Return(IBaseMotionCommand? command)
    {
        if (command is not IBox box) return;
        free[(int)box.baseMotionType].Push(box);
        box.Clear();
    }

    interface IBox : IBaseMotionCommand
    {
        /// <summary>Lets go of the command's callback.</summary>
        void Clear();
    }

    sealed class Box<T> : IBox where T : struct, IBaseMotionCommand
    {
        public T Command;

        public EBaseMotionType baseMotionType => Command.baseMotionType;
        public float ClientTime => Command.ClientTime;

        public void Clear() => Command = default;
    }
}
