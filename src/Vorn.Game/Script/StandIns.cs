using Vorn.Engine;
using Vorn.Net;

// What of scripts, host and web back end the core and the session call, until they are built: no script runs.
namespace Vorn.Core;

public sealed class LuaManager
{
    public static LuaManager Instance => Shared.Of<LuaManager>();

    public void Init(BaseDelegate loadFinish) => MainUpdate.Instance.Delay(0, () => loadFinish());

    public void Start() => NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.LuaStart);

    /// <summary>The scripts would show their login view now.</summary>
    public void StartMain()
    {
        SignInPage.Open();
        NotificationManager.Instance.PostCommand(NoticeCommand.LOGIN_VIEW_LOAD_COMPLETE);
    }

    /// <summary>The scripts begin anew.</summary>
    public void Reset()
    {
        NetworkEventManager.Instance.ResetLuaEvent();
        StartMain();
    }

    public void Destroy() => Shared.Forget<LuaManager>();

    public void GC() { }

    public LuaTable? GetLua(string name) => null;
}

/// <summary>A global table of the scripts.</summary>
public sealed class LuaTable
{
    public void Call(string function) { }
}

public sealed class WorshipManager
{
    public static WorshipManager Instance => Shared.Of<WorshipManager>();

    public void Init() { }

    public void Destroy() => Shared.Forget<WorshipManager>();
}

public static class StaticModuleFunc
{
    public static void Reset() { }
}
