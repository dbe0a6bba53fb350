namespace Vorn.Engine;

/// <summary>What a <see cref="Routine"/> yields to go on later. Null stands for the next frame.</summary>
public abstract class Wait
{
    /// <summary>Until this frame is drawn, the immediate GUI included, but not yet shown.</summary>
    public static readonly Wait EndOfFrame = new ForCondition(() => true);

    /// <summary>Asked once a frame on the main thread.</summary>
    public abstract bool Over { get; }

    /// <summary>Game seconds from now.</summary>
    public static Wait Seconds(float seconds)
    {
        var clock = App.Current.Clock;
        var end = clock.Time + seconds;
        return new ForCondition(() => clock.Time >= end);
    }

    public static Wait Until(Func<bool> condition) => new ForCondition(condition);

    /// <summary>Until work on other threads has ended, however it ended.</summary>
    public static Wait For(Task work) => new ForCondition(() => work.IsCompleted);

    sealed class ForCondition(Func<bool> condition) : Wait
    {
        public override bool Over => condition();
    }
}
