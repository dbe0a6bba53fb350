using Vorn.Engine;
using Vorn.UI;

// What of resource loading the core and the session call, until it is built: the packaged resources count as complete.
namespace Vorn.Core;

public sealed class OpResLoadManager
{
    public static OpResLoadManager Instance => Shared.Of<OpResLoadManager>();

    public void Update() { }

    public void SetOpResDownState(bool start) { }
}

public sealed class ResFactoryManager
{
    public static ResFactoryManager Instance => Shared.Of<ResFactoryManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<ResFactoryManager>();
}

public sealed class LoadController : Component
{
    public static LoadController Instance => MainUpdate.Instance.AddComponent<LoadController>();

    public void OnReset() { }

    public void ClearUnuseRes() { }

    /// <summary>Finds no texture.</summary>
    public string LoadTextureFileAsset(string path, BaseDelegate<string, object?> doFinish, string? savePath = null)
    {
        Delay(0, () => doFinish(savePath ?? path, null));
        return path;
    }
}

public static class LoadResPolicy
{
    public static void SetPolicy(int id) { }

    /// <summary>Runs beside the main thread, which hands it the lists.</summary>
    public static Task AnalyseOptionalList() => Task.CompletedTask;

    public static void OnLoadOptionalRes() { }

    public static string GetOptionalProgress() => "0.00M/0.00M";

    public static void OnOverInstall()
    {
        Config.version = Config.targetVersion = Config.versionSecondLine = "";
        MainUpdate.Instance.ReStartGame();
        NotificationManager.Instance.PostCommand(NoticeCommand.ON_OVER_INSTALL);
    }

    public static void Destory() { } // sic
}

public sealed class ResUpdateCheck
{
    public static ResUpdateCheck Instance => Shared.Of<ResUpdateCheck>();

    /// <summary>Asks nobody: no update from the store is due.</summary>
    public IEnumerator<Wait?> RequestForceUpdateResInfo(BaseDelegate<LoadingView.ELoadTipType, string> callback)
    {
        yield return null;
        callback(LoadingView.ELoadTipType.DealRes, "");
    }
}

/// <summary>How long the stand-in for the hot update shows its progress, in seconds of game time.</summary>
sealed class StandInPace
{
    public float Seconds { get; set; } = 1;
}

public sealed class ResServerUpdate
{
    readonly float length = Shared.Of<StandInPace>().Seconds;
    float start;
    BaseDelegate? onEnd;

    public void StartCheck(BaseDelegate onEnd)
    {
        this.onEnd = onEnd;
        start = App.Current.Clock.Time;
        InfoCollectionManager.Instance.SendPointInfo("2");
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.StartCheckRes);
    }

    public void Update()
    {
        if (onEnd == null) return;
        var passed = App.Current.Clock.Time - start;
        var progress = length > 0 ? Math.Min(passed / length, 1) : 1;
        MainUpdate.Instance.SetLoadingProgress(progress);
        MainUpdate.Instance.SetHotLoadingProgress($"{progress:P0}");
        if (progress < 1) return;
        var end = onEnd;
        onEnd = null;
        InfoCollectionManager.Instance.SendPointInfo("3");
        end();
        NotificationManager.Instance.PostCommand(NoticeCommand.HOT_RES_END);
    }

    public void OnDestroy() => onEnd = null;

    public void WriteHotResServerReport() { }
}

public sealed class CodePatchLoadHelp
{
    public static CodePatchLoadHelp Instance => Shared.Of<CodePatchLoadHelp>();

    /// <summary>Loads nothing: code from outside runs only once a signed list covers it.</summary>
    public void TryLoadCodePatch() { }
}

public static class ResourcesHelper
{
    public static object? Load(string path) => null;

    public static void PreLoad(BaseDelegate onFinish) => onFinish();
}

public static class PathManager
{
    public static string GetResourcesDownPath(string url) => $"jar:file://{App.Current.Files.DataPath}!/assets/Resources/{url}";
}

public sealed class LoadFactoryManager
{
    public static LoadFactoryManager Instance => Shared.Of<LoadFactoryManager>();

    /// <summary>Seconds.</summary>
    public float LastTime => 0;
}

public enum EncodeCodeType
{
    LuaExcel,
    AllRes,
    None,
}

public static class AES
{
    public static bool NeedAES { set { } }

    public static EncodeCodeType EncodeCode { set { } }
}

public static class Md5
{
    public static bool NeedMD5 { set { } }
}

public sealed class BytesTextureManager
{
    public static BytesTextureManager Instance => Shared.Of<BytesTextureManager>();

    public void DestroyTexture(string texName) { }

    public void Destroy() { }
}

public abstract class AbstractBaseLab
{
    public void Destroy() { }
}

public sealed class AnimationClipLab : AbstractBaseLab
{
    public static AnimationClipLab Instance => Shared.Of<AnimationClipLab>();
}

public sealed class AnimatorLab : AbstractBaseLab
{
    public static AnimatorLab Instance => Shared.Of<AnimatorLab>();
}

public sealed class AudioClipLab : AbstractBaseLab
{
    public static AudioClipLab Instance => Shared.Of<AudioClipLab>();
}

public sealed class FontLab : AbstractBaseLab
{
    public static FontLab Instance => Shared.Of<FontLab>();
}

public sealed class MaterialLab : AbstractBaseLab
{
    public static MaterialLab Instance => Shared.Of<MaterialLab>();
}

public sealed class MeshLab : AbstractBaseLab
{
    public static MeshLab Instance => Shared.Of<MeshLab>();
}

public sealed class PrefabLab : AbstractBaseLab
{
    public static PrefabLab Instance => Shared.Of<PrefabLab>();
}

public sealed class ScriptableObjLab : AbstractBaseLab
{
    public static ScriptableObjLab Instance => Shared.Of<ScriptableObjLab>();
}

public sealed class ShaderLab : AbstractBaseLab
{
    public static ShaderLab Instance => Shared.Of<ShaderLab>();
}

public sealed class TextureLab : AbstractBaseLab
{
    public static TextureLab Instance => Shared.Of<TextureLab>();
}

public sealed class UIComplLab : AbstractBaseLab
{
    public static UIComplLab Instance => Shared.Of<UIComplLab>();
}
