/*
 * Takes the layers down from the inside out, guided by the flags in GameState. A reset leaves its
 * flag set, so it can be repeated, while a destroy clears the flag, so a second call does nothing.
 * Account resets and destroys include the role, and those of the game include the account.
 * MainUpdate forwards its public reset methods here.
 */
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Resets or destroys the game's layers (role, account, game). Uninitialised layers are skipped.</summary>
sealed class Resets(MainUpdate main, GameState state)
{
    public void ResetRole(bool openScene)
    {
        if (!state.IsRoleInited) return;
        // Keep sounds playing when this is part of a larger reset.
        if (!openScene) AudioManager.Instance.SetForbidStopSound(true);
        ManagerSteps.Run(ManagerSteps.ResetRole);
        if (openScene)
        {
            LuaManager.Instance.Reset();
            main.CallGC();
            LevelManager.Instance.RechooseRole();
        }
        // Lifts the ban for both callers; after a role-only reset it was not set by this call.
        AudioManager.Instance.SetForbidStopSound(false);
    }

    public void ResetAccount(bool openScene)
    {
        if (!state.IsAccountInited) return;
        ManagerSteps.Run(ManagerSteps.ResetAccount);
        ResetRole(false);
        LoadController.Instance.OnReset();
        // The caller then resets Lua itself, as StartUp.RestartAccount does.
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

    public void DestroyGame()
    {
        if (!state.IsGameInited) return;
        // Must precede the game's managers, as it checks and clears the inner flags.
        DestroyAccount();
        ManagerSteps.Run(ManagerSteps.DestroyGame);
        state.IsGameInited = false;
    }

    /// <summary>Deletes all downloaded resources and restarts the application.</summary>
    public void ClearRes()
    {
        Config.version = Config.packageVersion;
        UICompInstanceManager.Instance.Destroy();
        ResFactoryManager.Instance.Reset();
        EffectManager.Instance.Destroy();
        state.DestroyResServerUpdate();
        LoadResPolicy.OnOverInstall();
    }

    /// <summary>Called when the installed package is newer than the downloaded resources.</summary>
    public void OnOverInstall()
    {
        CustomDebug.Log2File("#hotRes  重新安装或第一次安装 把本地储存的信息删除 ,call StartResServerUpdate", LogLevel.Info);
        // StartResServerUpdate, which MainUpdate calls next, returns early while an update is
        // still set.
        state.DestroyResServerUpdate();
        LoadResPolicy.OnOverInstall();
        LoadResPolicy.Destory();
    }

    void DestroyAccount()
    {
        if (!state.IsAccountInited) return;
        DestroyRole();
        StoryManager.Instance.Destroy();
        state.IsAccountInited = false;
    }

    void DestroyRole()
    {
        if (!state.IsRoleInited) return;
        ManagerSteps.Run(ManagerSteps.DestroyRole);
        state.IsRoleInited = false;
    }
}
