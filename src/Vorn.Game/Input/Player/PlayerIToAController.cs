using System.Numerics;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// Receives the events of every control (stick, taps, keys, script buttons) and forwards them to the current input model.
/// Changing the model freezes and unfreezes the player. Events are ignored until the first <see cref="ChangeModel"/>.
/// </summary>
public sealed class PlayerIToAController
{
    readonly Func<AbstractInput2Action[]> createModels;

    /// <summary>Indexed by <see cref="EPlayerInputModel"/>.</summary>
    AbstractInput2Action[]? input2ActionArray;

    /// <summary>The model that was last started; outlives <see cref="Destory"/>.</summary>
    AbstractInput2Action? currentInput2Action;

    public PlayerIToAController() : this(static () => [new FRZPlayerIToA(), new OLPlayerIToA()]) { }

    internal PlayerIToAController(Func<AbstractInput2Action[]> createModels) => this.createModels = createModels;

    [ForScripts] public static PlayerIToAController Instance => Shared.Of<PlayerIToAController>();

    [ForScripts] public EPlayerInputModel CurrentPlayerInputModel { get; private set; }

    /// <summary>The last model that was ended, not counting the frozen one.</summary>
    [ForScripts] public EPlayerInputModel LastInputModel { get; private set; }

    [ForScripts] public Vector3 JoyStrickInWorldDir => currentInput2Action?.JoyStrickInWorldDir ?? Vector3.Zero;

    AbstractInput2Action? Model => input2ActionArray?[(int)CurrentPlayerInputModel];

    /// <summary>Restarts the model if it is current already. A stunned player stays frozen.</summary>
    [ForScripts]
    public void ChangeModel(EPlayerInputModel toChangeModel)
    {
        if (!Enum.IsDefined(toChangeModel)) return;
        if (currentInput2Action is { } current)
        {
            var isFrozen = current.TheInputModel == EPlayerInputModel.Disable;
            if (isFrozen && ActorManager.Instance.Player is { ActData.IsDizzy: true }) return;
            if (toChangeModel != current.TheInputModel)
            {
                if (!isFrozen) LastInputModel = current.TheInputModel;
                current.EndState();
            }
        }
        currentInput2Action = (input2ActionArray ??= createModels())[(int)toChangeModel];
        currentInput2Action.StartState();
        CurrentPlayerInputModel = toChangeModel;
    }

    /// <summary>Always changes to the online model, whatever <see cref="LastInputModel"/> is.</summary>
    [ForScripts] public void ChangeToLastModel() => ChangeModel(EPlayerInputModel.OnLineBattle);

    /// <summary>Binds the online model to the rebuilt player and its new AI agent.</summary>
    public void OnPlayerEntityCreate()
    {
        if (currentInput2Action?.TheInputModel == EPlayerInputModel.OnLineBattle) ChangeModel(EPlayerInputModel.OnLineBattle);
    }

    [ForScripts] public void PlayerAIPerFrame() => BattleTargetManager.Instance.Update();

    [ForScripts] public void Destory() => input2ActionArray = null; // sic

    [ForScripts] public bool PressButtonDown(int index) => Model?.PressButtonDown(index) ?? false;

    [ForScripts] public void HoldButton(int index, float passTime) => Model?.HoldButton(index, passTime);

    [ForScripts] public void ReleaseButtonUp(int index) => Model?.ReleaseButtonUp(index);

    [ForScripts] public void PressJoystrick() => Model?.PressJoystrick();

    /// <param name="bCheckStop">Also resumes the automatic battle if a travel with a callback had suspended it.</param>
    [ForScripts]
    public void ReleaseJoystrick(bool bCheckStop)
    {
        if (bCheckStop) JumpPointManager.Instance.ResumeBattleAfterTravel();
        Model?.ReleaseJoystrick();
    }

    [ForScripts] public void MoveJoystrick(Vector2 dir) => Model?.MoveJoystrick(dir);

    [ForScripts] public void ClickGround(Vector3 pos) => Model?.ClickGround(pos);

    [ForScripts] public void DoubleClickGround(Vector3 pos) => Model?.DoubleClickGround(pos);

    [ForScripts] public void SelectActor(Actor? act) => Model?.SelectActor(act);

    [ForScripts] public void TabButtonPress() => Model?.TabButtonPress();

    [ForScripts] public bool AIButtonPress() => Model?.AIButtonPress() ?? false;

    [ForScripts] public void Zoom(float delta) => Model?.Zoom(delta);
}
