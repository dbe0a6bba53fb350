using Vorn.UI;

namespace Vorn.Core;

/// <summary>The login map. It hosts the <see cref="LoginStage"/>, and has no HUD, battle input or weather.</summary>
public sealed class GuideDupProgress : AbstractDupProgress
{
    readonly LoginStage loginStage = new();

    private protected override string Kind => "GuideDup";

    public override void Update()
    {
        if (entered) loginStage.Update();
    }

    public override void OnEnter()
    {
        if (!CheckCanEnter()) return;
        loginStage.Init();
        // The server describes no actors for this map. Those that still arrive belong to the map that the role has left.
        BeginStay([]);
        OCTreeManager.Instance.IsLoginStage = true;
        StartLoading();
        loginStage.LoadGuideDup();
    }

    public override void OnExit(string reason)
    {
        if (!CheckCanExit()) return;
        loginStage.Destroy();
        base.OnExit(reason);
        OCTreeManager.Instance.IsLoginStage = false;
        CamManager.Instance.ChangeCamMode(ECamType.None);
        UIManager.Instance.ClearWhenSwitchingScene(true);
    }

    public override void DoWhenResLoadFinish() => DupDataManager.Instance.WaitForStart();
}
