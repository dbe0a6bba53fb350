using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Takes the game back to an earlier point, or down. A level that isn't up is left alone.</summary>
sealed class Resets(MainUpdate main, GameState state)
{
    public void ResetRole(bool openScene)
    {
        if (!state.IsRoleInited) return;
        // What plays while more is reset behind it plays on.
        if (!openScene) AudioManager.Instance.SetForbidStopSound(true);
        ManagerSteps.Run(ManagerSteps.ResetRole);
        if (openScene)
        {
            LuaManager.Instance.Reset();
            main.CallGC();
            LevelManager.Instance.RechooseRole();
        }
        AudioManager.Instance.SetForbidStopSound(false);
    }

    public void ResetAccount(bool openScene)
    {
        if (!state.IsAccountInited) return;
        NetworkManager.Instance.Disconnect();
        UIManager.Instance.Reset();
        ResetRole(false);
        StoryManager.Instance.Reset();
        LoadController.Instance.OnReset();
        if (!openScene) return;
        LuaManager.Instance.Reset();
        main.CallGC();
    }

    public void ResetGame()
    {
        if (!state.IsGameInited) return;
        NetworkEventManager.Instance.Reset();
        NotificationManager.Instance.Reset();
        ResetAccount(true);
    }

    public void DestoryGame() // sic
    {
        if (!state.IsGameInited) return;
        DestoryAccount();
        ManagerSteps.Run(ManagerSteps.DestroyGame);
        state.IsGameInited = false;
    }

    /// <summary>Forgets all that was downloaded and has the program started again.</summary>
    public void ClearRes()
    {
        Config.version = Config.packageVersion;
        UICompInstanceManager.Instance.Destroy();
        ResFactoryManager.Instance.Reset();
        EffectManager.Instance.Destroy();
        state.DestroyResServerUpdate();
        LoadResPolicy.OnOverInstall();
    }

    /// <summary>The package is newer than what was downloaded.</summary>
    public void OnOverInstall()
    {
        CustomDebug.Log2File("#hotRes  重新安装或第一次安装 把本地储存的信息删除 ,call StartResServerUpdate", LogLevel.Info);
        state.DestroyResServerUpdate();
        LoadResPolicy.OnOverInstall();
        LoadResPolicy.Destory();
    }

    void DestoryAccount() // sic
    {
        if (!state.IsAccountInited) return;
        DestoryRole();
        StoryManager.Instance.Destroy();
        state.IsAccountInited = false;
    }

    void DestoryRole() // sic
    {
        if (!state.IsRoleInited) return;
        ManagerSteps.Run(ManagerSteps.DestroyRole);
        state.IsRoleInited = false;
    }
}
