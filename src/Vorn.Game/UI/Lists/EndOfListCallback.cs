using Vorn.Core;

namespace Vorn.UI;

/// <summary>Notifies a script when a list is scrolled close to its end, once per approach.</summary>
/// <param name="distanceToBottom">The distance from the end, in pixels, within which the callback runs.</param>
/// <param name="callback">Receives the remaining distance in pixels.</param>
sealed class EndOfListCallback(double distanceToBottom, BaseDelegate<float> callback)
{
    bool distanceToBottomEnable = true;

    public void Rearm() => distanceToBottomEnable = true;

    /// <param name="step">Positive is toward the end. Scrolling back rearms the callback.</param>
    /// <param name="scrollRange">A list that can scroll less than the distance never notifies.</param>
    public void CheckBottomCallback(double step, float remaining, double scrollRange)
    {
        if (step < 0) Rearm();
        if (step < 0 || !distanceToBottomEnable || remaining > distanceToBottom || scrollRange < distanceToBottom) return;
        distanceToBottomEnable = false;
        callback(remaining);
    }
}
