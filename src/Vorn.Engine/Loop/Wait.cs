namespace Vorn.Engine;

/// <summary>A condition that a <see cref="Routine"/> yields to wait for. Yielding null waits for the next frame.</summary>
public abstract class Wait
{
    /// <summary>Waits until the frame is drawn, including the immediate GUI, but not yet presented.</summary>
    public static readonly Wait EndOfFrame = new ForCondition(() => true);

    /// <summary>Polled once per frame on the main thread.</summary>
    public abstract bool IsDone { get; }

    /// <summary>Waits for a span of game time, measured from this call.</summary>
    public static Wait Seconds(float seconds)
    {
        var clock = App.Current.Clock;
        var end = clock.Time + seconds;
        return new ForCondition(() => clock.Time >= end);
    }

    /// <summary>Waits until the task has succeeded, failed or been cancelled.</summary>
    public static Wait For(Task work) => new ForCondition(() => work.IsCompleted);

    sealed class ForCondition(Func<bool> condition) : Wait
    {
        public override bool IsDone => condition();
    }
}
