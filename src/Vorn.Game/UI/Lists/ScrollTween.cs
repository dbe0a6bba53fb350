namespace Vorn.UI;

/// <summary>Animates a queue's scroll offset at a constant speed.</summary>
sealed class ScrollTween
{
    /// <summary>In seconds.</summary>
    const float Duration = 1;

    readonly UIElemTween uiAniVO = new() { IsEnd = true };
    double from, to;

    public bool IsActive => !uiAniVO.IsEnd;

    public void Start(double from, double to)
    {
        this.from = from;
        this.to = to;
        uiAniVO.Clear();
        uiAniVO.SetTween(Duration);
    }

    /// <summary>Returns the scroll offset after the time step.</summary>
    public double Advance(float deltaTime)
    {
        uiAniVO.SpendTime(deltaTime);
        return from + ((to - from) * uiAniVO.Progress);
    }

    public void Stop() => uiAniVO.Clear();
}
