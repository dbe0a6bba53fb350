/*
 * Holds the manager calls as ordered lists of actions, so that each list's order is its only
 * schedule. Init, the resets and the destroy lists go through Run, called by StartUp and Resets,
 * which work through a whole list at once. Update and LateUpdate are instead stepped every frame
 * by MainUpdate, which checks IsGameInited before each entry and stops once the game is shut down.
 * Every lambda looks up its Instance when it runs, so building the lists touches no manager. The
 * lists don't mirror one another: some managers are initialised in StartUp, at a later stage, yet
 * are updated and destroyed here.
 */
using System.Collections.Immutable;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>The order in which managers are initialised, updated, reset and destroyed.</summary>
static class ManagerSteps
{
    /// <summary>
    /// Run once by StartUp.InitGame, which sets IsGameInited only afterwards, so no manager is
    /// updated before this list is through. Managers that belong to the account or role, such as
    /// StoryManager and AlarmManager, are left to StartUp.InitAccount, and those that wait for
    /// tables, such as GuideLogicManager, to OnAllTableLoaded.
    /// </summary>
    public static readonly ImmutableArray<Action> Init =
    [
        static () => InputManager.Instance.Init(),
        static () => ResFactoryManager.Instance.Init(),
        static () => ExlDataManger.Instance.Init(),
        static () => NetworkStateManager.Instance.Init(),
        static () => NetworkManager.Instance.Init(),
        static () => TimeManager.Instance.Init(),
        static () => UIManager.Instance.Init(),
        static () => CamManager.Instance.Init(),
        static () => FuncManager.Instance.Init(),
        static () => LevelManager.Instance.Init(),
        static () => JumpPointManager.Instance.Init(),
        static () => SoundHelp.Instance.Init(),
        static () => AudioManager.Instance.Init(),
        static () => PropResManager.Instance.Init(),
        static () => SimulateCatchManager.Instance.Init(),
        static () => CrossManager.Instance.Init(),
        static () => WorshipManager.Instance.Init(),
        static () => BattleTargetManager.Instance.Init(),
        static () => FxOnGoDataManager.Instance.Init(),
        static () => EffectManager.Instance.Init(),
    ];

    /// <summary>
    /// MainUpdate copies this list into its own and appends the hot update and the memory check, so
    /// both run after these managers. An entry sees what earlier ones changed in the same frame:
    /// NetworkStateManager follows NetworkManager here, although it is initialised before it.
    /// Stepping begins once IsGameInited is set, so GuideLogicManager and FPSManager, whose Init
    /// waits for tables, can be updated before they are initialised.
    /// </summary>
    public static readonly ImmutableArray<Action> Update =
    [
        static () => OpResLoadManager.Instance.Update(),
        static () => ExlDataManger.Instance.Update(),
        static () => InputManager.Instance.Update(),
        static () => NetworkManager.Instance.Update(),
        static () => NetworkStateManager.Instance.Update(),
        static () => EffectManager.Instance.Update(),
        static () => ResFactoryManager.Instance.Update(),
        static () => UIManager.Instance.Update(),
        static () => ActorManager.Instance.Update(),
        static () => ActorResManager.Instance.Update(),
        static () => JumpPointManager.Instance.Update(),
        static () => PropResManager.Instance.Update(),
        static () => SimulateCatchManager.Instance.Update(),
        static () => LevelManager.Instance.Update(),
        static () => CamManager.Instance.Upate(),
        static () => StoryManager.Instance.Update(),
        static () => GuideLogicManager.Instance.Update(),
        static () => SceneResManager.Instance.Update(),
        static () => AlarmManager.Instance.Update(),
        static () => FPSManager.Instance.Update(),
    ];

    /// <summary>
    /// Runs after the Update list in a frame. The camera follows the actors and precedes
    /// OverHeadManager, so each works with the positions already settled for this frame.
    /// </summary>
    public static readonly ImmutableArray<Action> LateUpdate =
    [
        static () => ActorManager.Instance.LateUpdate(),
        static () => FxOnGoDataManager.Instance.LateUpdate(),
        static () => CamManager.Instance.LateUpate(),
        static () => OverHeadManager.Instance.LateUpdate(),
        static () => GuideLogicManager.Instance.LateUpdate(),
    ];

    /// <summary>
    /// Leaves the scene before the actors, UI and effects are reset. The managers stay initialised
    /// and IsRoleInited stays true, so the list can run again for the next role. During an account
    /// reset, UIManager.Reset has already run once in ResetAccount and runs a second time here, so
    /// it has to bear repetition.
    /// </summary>
    public static readonly ImmutableArray<Action> ResetRole =
    [
        static () => LevelManager.Instance.ExitScene("RESET_ROLE"),
        static () => PlayerIToAController.Instance.ChangeModel(EPlayerInputModel.Disable),
        static () => GuideLogicManager.Instance.Reset(true),
        static () => FuncManager.Instance.Reset(),
        static () => AlarmManager.Instance.Reset(),
        StaticModuleFunc.Reset,
        static () => PropResManager.Instance.Reset(),
        static () => LoadController.Instance.OnReset(),
        static () => SceneResManager.Instance.Reset(),
        static () => ActorManager.Instance.ResetRole(),
        static () => BagManager.Instance.SetExpGuardValue(false),
        static () => JumpPointManager.Instance.ResetRole(),
        static () => SkillsOnPlayerManager.Instance.Reset(),
        static () => BattleTargetManager.Instance.ResetRole(),
        static () => FxOnGoDataManager.Instance.Reset(),
        static () => MapRenderManager.Instance.Destroy(),
        static () => UIManager.Instance.Reset(),
        static () => ActorResManager.Instance.Reset(),
        static () => EffectManager.Instance.Reset(),
    ];

    /// <summary>Runs before the role's reset, during which sounds can't be stopped.</summary>
    public static readonly ImmutableArray<Action> ResetAccount =
    [
        static () => NetworkManager.Instance.EndSession(),
        static () => UIManager.Instance.Reset(),
        static () => StoryManager.Instance.Reset(),
        static () => CrossManager.Instance.Reset(),
    ];

    /// <summary>
    /// Runs only if both the account and the role are initialised, and before StoryManager and the
    /// DestroyGame list. GuideLogicManager can be destroyed here without having been initialised,
    /// if the game quits before the tables are loaded.
    /// </summary>
    public static readonly ImmutableArray<Action> DestroyRole =
    [
        static () => GuideLogicManager.Instance.Destroy(),
        static () => AlarmManager.Instance.Destroy(),
        static () => BattleInputManager.Instance.Destroy(),
        static () => SkillsOnPlayerManager.Instance.Destroy(),
    ];

    /// <summary>
    /// Runs last of the destroy lists, while IsGameInited is still true; Resets clears the flag
    /// afterwards. It starts roughly in reverse order of Init, then departs from it: EffectManager,
    /// initialised last, goes only after the actor and scene resources. The Lab entries come near
    /// the end, after the managers for actors, UI and levels. The Lua runtime is not listed,
    /// because MainUpdate.Destroy ends it once this list is done.
    /// </summary>
    public static readonly ImmutableArray<Action> DestroyGame =
    [
        static () => FxOnGoDataManager.Instance.Destroy(),
        static () => BattleTargetManager.Instance.Destroy(),
        static () => WorshipManager.Instance.Destroy(),
        static () => ActorResManager.Instance.Destroy(),
        static () => PropResManager.Instance.Destroy(),
        static () => AudioManager.Instance.Destroy(),
        static () => SoundHelp.Instance.Destroy(),
        static () => ActorManager.Instance.Destory(),
        static () => FPSManager.Instance.Destroy(),
        static () => SceneResManager.Instance.Destroy(),
        static () => CamManager.Instance.Destroy(),
        static () => FuncManager.Instance.Destroy(),
        static () => JumpPointManager.Instance.Destroy(),
        static () => EffectManager.Instance.Destroy(),
        static () => UIPool.Instance.Destory(),
        static () => UIManager.Instance.Destroy(),
        static () => TimeManager.Instance.Destroy(),
        static () => NetworkStateManager.Instance.Destroy(),
        static () => NetworkEventManager.Instance.Destory(),
        static () => NetworkManager.Instance.Destroy(),
        static () => NotificationManager.Instance.Destory(),
        static () => ExlDataManger.Instance.Destroy(),
        static () => InputManager.Instance.Destroy(),
        static () => ResFactoryManager.Instance.Destroy(),
        static () => LevelManager.Instance.Destroy(),
        static () => RobPVPManager.Instance.Destroy(),
        static () => AnimationClipLab.Instance.Destroy(),
        static () => AnimatorLab.Instance.Destroy(),
        static () => AudioClipLab.Instance.Destroy(),
        static () => FontLab.Instance.Destroy(),
        static () => MaterialLab.Instance.Destroy(),
        static () => MeshLab.Instance.Destroy(),
        static () => PrefabLab.Instance.Destroy(),
        static () => ScriptableObjLab.Instance.Destroy(),
        static () => ShaderLab.Instance.Destroy(),
        static () => TextureLab.Instance.Destroy(),
        static () => UIComplLab.Instance.Destroy(),
        static () => BytesTextureManager.Instance.Destroy(),
    ];

    /// <summary>Runs every step. An exception is logged and does not stop the remaining steps.</summary>
    public static void Run(ImmutableArray<Action> steps)
    {
        // Guards each step separately and, unlike MainUpdate.Step, never looks at IsGameInited,
        // which is still false during Init. If the third of the 20 Init steps throws, the other 17
        // still run and InitGame goes on to mark the game as initialised.
        foreach (var step in steps) App.Current.Guard(step);
    }
}
