namespace Vorn.UI;

/// <summary>The decaying speed of a list or queue after a drag, in pixels per frame.</summary>
sealed class Inertia
{
    /// <summary>The fraction of the speed kept each frame.</summary>
    const double Damp = 0.8;

    const double MinSpeedSquared = 0.1;

    double releaseSpeed;

    public bool IsActive => releaseSpeed != 0;

    /// <summary>The distance to scroll in this frame.</summary>
    public double NextStep => releaseSpeed * Damp;

    public void Start(double speed) => releaseSpeed = speed;

    /// <summary>Continues at the speed of this frame's step, or stops if the step was too small to see.</summary>
    public void Advance(double step) => releaseSpeed = step * step < MinSpeedSquared ? 0 : step;

    public void Stop() => releaseSpeed = 0;
}
