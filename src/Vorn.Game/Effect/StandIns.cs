// What of effects, sound and video the core and the session call, until they are built: nothing is seen or heard.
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

    public void Destroy() => Shared.Forget<EffectManager>();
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

    public void SetForbidStopSound(bool forbid) { }

    public void ChangeBGMVolume(float percent) { }

    public void ChangeAFXVolume(float percent) { }

    public void Destroy() => Shared.Forget<AudioManager>();
}

public sealed class SoundHelp
{
    public static SoundHelp Instance => Shared.Of<SoundHelp>();

    public void Init() { }

    public void Destroy() => Shared.Forget<SoundHelp>();
}

public sealed class VideoManager
{
    /// <summary>There is none until one is made for a panel.</summary>
    public static VideoManager? Instance => null;

    public void PlayVideo(string name) { }

    public void SetFinishCallBack(Action callBack) { }

    public bool IsAlive() => false;
}
