using System.Numerics;
using Vorn.Engine;

// Stubs for the effect, audio and video classes that the core and session code call. Not implemented yet: nothing plays.
namespace Vorn.Core;

public sealed class EffectManager
{
    public static EffectManager Instance => Shared.Of<EffectManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void ClearWhenSwitchingScene(int newDupID) { }

    public void LoadPreloadEffect(int preloadType) { }

    public void CreateUIEffect(int id, float? x = null, float? y = null, int? sortingOrder = null) { }

    public static Vector2 GetAnchorPos(uint anchorType) => Vector2.Zero;

    /// <summary>Effects that were started and not yet stopped.</summary>
    internal List<EffectRes> Running { get; } = [];

    public EffectRes? CreateUIEffect3(int id, float? x, float? y, int? sortingOrder)
    {
        Running.Add(new EffectRes(id));
        return Running[^1];
    }

    public EffectRes? CreateDynamicUIEffect(Transform? parent, Rect? area, int id, int? sortingOrder) =>
        CreateUIEffect3(id, null, null, sortingOrder);

    public void StopEffect(EffectRes? item)
    {
        if (item != null) Running.Remove(item);
    }

    /// <summary>Stops the effect attached to this object.</summary>
    public void StopEffect(SceneObject? parent) { }

    public void SetUsingEffectShow(bool toShow) { }

    public void Destroy() => Shared.Forget<EffectManager>();
}

public sealed class EffectRes(int id)
{
    public int ID => id;

    public void SetArea(Rect? area) { }

    public void SetShow(bool? toShow) { }

    public void SetUIFXDepth(int? order) { }

    public void SetScale(Vector3 scale) { }

    public void SetPosition(Vector3 pos) { }
}

public sealed class FxOnGoDataManager
{
    public static FxOnGoDataManager Instance => Shared.Of<FxOnGoDataManager>();

    public void Init() { }

    public void LateUpdate() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<FxOnGoDataManager>();
}

public sealed class AudioManager
{
    public static AudioManager Instance => Shared.Of<AudioManager>();

    public void Init() { }

    public AudioInstance? PlaySound(string name, float delayTime, Vector3 pos, bool isLooping) => null;

    public void SetForbidStopSound(bool forbid) { }

    public void ChangeBGMVolume(float percent) { }

    public void ChangeAFXVolume(float percent) { }

    public void PlayBGSound(string audioName) { }

    /// <returns>Always -1, meaning not played.</returns>
    public int PlayUISound(string audioName, float delayTime, bool isLooping) => -1;

    /// <inheritdoc cref="PlayUISound"/>
    public int PlaySpeechSound(string audioName) => -1;

    public void StopUISound(int id) { }

    public void PauseAllSound() { }

    public void ResumeAllSound() { }

    public void Destroy() => Shared.Forget<AudioManager>();
}

public sealed class AudioInstance;

public sealed class SoundHelp
{
    public static SoundHelp Instance => Shared.Of<SoundHelp>();

    public void Init() { }

    public void Destroy() => Shared.Forget<SoundHelp>();
}

public sealed class VideoManager
{
    /// <summary>Null until a panel creates an instance.</summary>
    public static VideoManager? Instance => null;

    public void PlayVideo(string name) { }

    public void SetFinishCallBack(Action callBack) { }

    public bool IsAlive() => false;
}
