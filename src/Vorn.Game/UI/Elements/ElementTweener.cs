using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Plays one tween at a time on an element's transform. A replaced tween never runs its callback.</summary>
sealed class ElementTweener(ElementLayout layout)
{
    /// <summary>One year in seconds: long enough to finish any tween.</summary>
    const float SkipToEndSeconds = 31_536_000;

    readonly UIElemTween tween = new();

    public void Play(in ElementPose from, in ElementPose to, float seconds, BaseDelegate<bool> ended)
    {
        PlayPosition(from.Position, to.Position, seconds, ended);
        tween.SetRotation(from.Rotation, to.Rotation);
        tween.SetSizeDelta(from.SizeDelta, to.SizeDelta);
        tween.SetLocalScale(from.Scale, to.Scale);
    }

    public void PlayPosition(Vector3 from, Vector3 to, float seconds, BaseDelegate<bool> ended)
    {
        Begin(seconds, ended);
        tween.SetPosition(from, to);
    }

    public void PlayScale(Vector3 from, Vector3 to, float seconds, BaseDelegate<bool> ended)
    {
        Begin(seconds, ended);
        tween.SetLocalScale(from, to);
    }

    /// <summary>Applies the tween's current values and advances it. The callback runs one update after time runs out.</summary>
    public void Update(float deltaTime)
    {
        layout.Apply(tween);
        if (tween.IsEnd) tween.CallBack?.Invoke(true);
        else tween.SpendTime(deltaTime);
    }

    /// <summary>Applies the tween's final values and runs its callback.</summary>
    public void Finish()
    {
        tween.SpendTime(SkipToEndSeconds);
        Update(0);
    }

    void Begin(float seconds, BaseDelegate<bool> ended)
    {
        tween.Clear();
        tween.SetTween(seconds);
        tween.CallBack = ended;
    }
}
