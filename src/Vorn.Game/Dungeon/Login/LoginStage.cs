using System.Numerics;
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

public enum ELoginStageState
{
    LoadScene,
    LoadFinish,
    ChooseActor,
    CreateActor,
}

/// <summary>
/// The 3D side of choosing and creating a role: it places the roles and the camera at the login scene's markers, and plays the
/// creation stories. The scripts own the panels and steer the stage with bus messages.
/// </summary>
public sealed class LoginStage
{
    public const int LoginSceneID = 1000;

    const string xjGoPathName = "[Scene]/prefab_xj", camGOName = "campos", actorGOName = "actorpos";
    const float fieldOfView = 30;
    const int DefaultStoryId = 12;

    /// <summary>The map's loading progress above which the markers may exist, and above which the map counts as loaded.</summary>
    const float MarkersProgress = 0.3f, LoadedProgress = 0.99f;

    readonly MessageHandlers handlers;
    readonly BusHandlers busHandlers;
    LoginRoles roles = new();
    ELoginStageState curLoginStageState, targetLoginStageState;

    /// <summary>The markers; null until the scene has loaded them.</summary>
    Transform? toCreateActorPos, toCreateCamPos;

    /// <summary>A role list whose actors the next update creates, provided that the markers exist.</summary>
    List<AuthRoleInfo>? cacheSelectActors;

    /// <summary>The index of the role at the marker; -1 for none.</summary>
    int chooseIndex;
    bool bFinish, isQuickLogin;

    /// <summary>The stage waits for the model of a creation story, and that model has loaded.</summary>
    bool needPreloadRoleActor, randomRoleActorLoaded;

    public LoginStage()
    {
        handlers = new MessageHandlers((EProtocol.AuthRsp, OnGetAuthRsp), (EProtocol.RoleListRsp, OnRoleListRsp));
        busHandlers = new BusHandlers
        {
            Messages =
            [
                (ENotificationInfo.selectroleani, OnSelectActor),
                (ENotificationInfo.createroleani, OnCreateActor),
                (ENotificationInfo.SelectPreviewRoleAni, OnSelectPreviewActor),
            ],
            Commands =
            [
                (NoticeCommand.StoryModelLoaded, OnStoryModelLoaded),
                (NoticeCommand.RECONNECT_SUCCEED, OnReconnected),
            ],
        };
    }

    static NotificationManager Bus => NotificationManager.Instance;

    static float LoadingProgress => LevelManager.Instance.LoadingProgress;

    public void Init()
    {
        handlers.Register();
        busHandlers.Register();
        bFinish = isQuickLogin = needPreloadRoleActor = randomRoleActorLoaded = false;
        chooseIndex = -1;
    }

    public void LoadGuideDup() => curLoginStageState = targetLoginStageState = ELoginStageState.LoadScene;

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        var isStateRequested = targetLoginStageState is ELoginStageState.ChooseActor or ELoginStageState.CreateActor;
        if (curLoginStageState == ELoginStageState.LoadFinish && isStateRequested && roles.HasActors)
        {
            ChangeStageState(targetLoginStageState);
        }
        if (cacheSelectActors != null && toCreateActorPos != null)
        {
            TryCreateSelectActors(cacheSelectActors);
            ChooseIndex(chooseIndex);
        }
        var isStoryReady = !needPreloadRoleActor || randomRoleActorLoaded;
        if (!bFinish && isStoryReady && roles.ActorLoadFinish() && LoadingProgress > LoadedProgress) Finish();
        if (curLoginStageState == ELoginStageState.LoadScene && LoadingProgress > MarkersProgress) FindMarkers();
    }

    public void Destroy()
    {
        handlers.Remove();
        busHandlers.Remove();
        LoadGuideDup();
        // The scene is unloaded next, and would take the camera with it.
        if (IsCameraAtMarker()) CamManager.Instance.MainCam!.Transform.SetParent(null);
        roles = new LoginRoles();
        cacheSelectActors = null;
        toCreateActorPos = null;
        toCreateCamPos = null;
    }

    /// <returns>False if the markers are missing; the state is then entered once they and a role exist.</returns>
    public bool ChangeStageState(ELoginStageState target)
    {
        targetLoginStageState = target;
        if (toCreateActorPos == null) return false;
        curLoginStageState = target;
        if (target == ELoginStageState.ChooseActor) LightMarker();
        if (target is ELoginStageState.ChooseActor or ELoginStageState.CreateActor) ChangeCamMode();
        return true;
    }

    /// <summary>A rejected sign-in changes nothing.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void OnGetAuthRsp(int id, byte[] body)
    {
        var response = ProtobufTool.PDeserialize<AuthRsp>(body);
        if (response.errCode != 0) return;
        isQuickLogin = response.quick_login == 1;
        if (response.sessionSpecified) UserDataManager.Instance.Session = response.session;
        TryCreateSelectActors(response.rolelist);
        needPreloadRoleActor |= response.rolelist.Count == 0 || isQuickLogin;
        if (response.rolelist.Count == 0) Bus.PostMessage(ENotificationInfo.randomCreateRoleCareer);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnRoleListRsp(int id, byte[] body)
    {
        var response = ProtobufTool.PDeserialize<RoleListRsp>(body);
        if (response.errCode == 0) TryCreateSelectActors(response.rolelist);
    }

    /// <param name="argument">The role's index, as a script's number. Anything else hides all roles.</param>
    public void OnSelectActor(int id, object? argument)
    {
        chooseIndex = argument is double index ? (int)Math.Floor(index) : -1;
        ChangeStageState(ELoginStageState.ChooseActor);
        ChooseIndex(chooseIndex);
    }

    /// <param name="argument">A script table of career and story id. The story alone decides which figure is shown.</param>
    public void OnCreateActor(int id, object? argument)
    {
        var storyId = (argument as ScriptTable)?[2] is double given ? (int)given : DefaultStoryId;
        ChangeStageState(ELoginStageState.CreateActor);
        chooseIndex = -1;
        ChooseIndex(chooseIndex);
        StoryManager.Instance.StopStory();
        StoryManager.Instance.StartPlayStoryByID(storyId, 0, 0, 0);
    }

    /// <inheritdoc cref="OnCreateActor"/>
    public void OnSelectPreviewActor(int id, object? argument) => OnCreateActor(id, argument);

    /// <summary>The first creation story only preloads its model; the scripts play it again once the stage is ready.</summary>
    public void OnStoryModelLoaded(string command)
    {
        if (!needPreloadRoleActor || randomRoleActorLoaded) return;
        StoryManager.Instance.StopStory();
        randomRoleActorLoaded = true;
    }

    /// <summary>The reconnect has removed all actors, and no message from the server brings these back.</summary>
    void OnReconnected(string command) => cacheSelectActors ??= roles.Roles;

    void TryCreateSelectActors(List<AuthRoleInfo> list)
    {
        cacheSelectActors = toCreateActorPos == null ? list : null;
        if (toCreateActorPos != null) roles.CreateSelectActors(list, toCreateActorPos);
    }

    void ChooseIndex(int id)
    {
        if (toCreateActorPos != null) roles.ChooseIndex(id, toCreateActorPos);
    }

    void FindMarkers()
    {
        if (App.Current.World.Find(xjGoPathName) is not { } stage) return;
        toCreateCamPos = stage.Transform.Find(camGOName);
        toCreateActorPos = stage.Transform.Find(actorGOName);
        if (toCreateActorPos == null) return;
        curLoginStageState = ELoginStageState.LoadFinish;
        if (LevelManager.Instance.CurrentDupID == LoginSceneID && roles.HasActors) ChangeCamMode();
    }

    void Finish()
    {
        bFinish = true;
        LightMarker();
        MainUpdate.Instance.SetLoadingProgress(1);
        // A quick login goes straight on into the game, behind the same loading screen.
        if (!(needPreloadRoleActor && isQuickLogin)) LoadingScreenManager.Instance.HideLoadingScreen();
        Bus.PostCommand(NoticeCommand.LoginStageSceneLoaded);
    }

    /// <summary>Centres the light that otherwise follows the player.</summary>
    void LightMarker() => SceneInfoManager.SetCharacterPosition(toCreateActorPos?.Position ?? Vector3.Zero);

    bool IsCameraAtMarker() => toCreateCamPos != null && CamManager.Instance.MainCam?.Transform.Parent == toCreateCamPos;

    void ChangeCamMode()
    {
        CamManager.Instance.ChangeCamMode(ECamType.Follow);
        if (toCreateCamPos != null && !IsCameraAtMarker()) CamManager.Instance.MainCam?.AttachTo(toCreateCamPos, fieldOfView);
    }
}
