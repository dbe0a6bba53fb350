/*
 * Turns a changed record value into a call on the actor that owns it, so that its model,
 * companions, effects or overhead name catch up. The companion handlers reduce an id to a
 * present-or-absent flag and leave the rest to the actor's own method. The handlers keep no state
 * and read the record as it stands at the call, so the new value must be stored before they run.
 * The red-name handler touches no model: it only opens a message box.
 */
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Rebuilds what depends on a changed field of an actor's record. A handler runs inside the field's setter. Changes to a model
/// that doesn't exist yet are skipped, because it will be built from the record.
/// </summary>
static class AppearanceNotices
{
    const int RedNameContentText = 7056, RedNameTitleText = 7057, RedNameButtonText = 7058;

    /// <summary>The id of an absent companion. Escorts and babies are also absent at 0.</summary>
    const int None = -1;

    public static void ActorMountStateChange(Actor actor)
    {
        if (actor.IsEntityCreated) actor.ActStateControl?.SynMountState();
    }

    /// <summary>
    /// The permission is read only at this moment, so a valid follower id still yields false while
    /// followers aren't allowed.
    /// </summary>
    public static void ActorFollowerStateChange(Actor actor) =>
        actor.ChangeFollowerState(actor.ActData.FollowerID != None && ActorPresentation.AreFollowersAllowed);

    /// <summary>
    /// Ids 0 and -1 both give false; 7 gives true.
    /// </summary>
    public static void ActorEscortStateChange(Actor actor) => actor.ChangeEscortState(actor.ActData.EscortID is not (0 or None));

    public static void ActorBabyStateChange(Actor actor) => actor.ChangeBabyState(actor.ActData.BabyId is not (0 or None));

    /// <summary>
    /// Only -1 means absent here, so a pet id of 0 counts as present.
    /// </summary>
    public static void PetStateChange(Actor actor) => actor.ChangePetState(actor.ActData.PetEntityID != None);

    public static void Pet2StateChange(Actor actor) => actor.ChangePet2State(actor.ActData.PetEntityID2 != None);

    public static void ActorHeadOrBodyOrWeaponStateChange(Actor actor)
    {
        if (!actor.IsEntityCreated) return;
        actor.ChangePart();
        // Runs after the part change, and is skipped with it when there is no entity.
        ActorPresentation.ShowDressFlowLight(actor);
    }

    public static void ActorWingStateChange(Actor actor)
    {
        if (actor.IsEntityCreated) actor.ChangeWing();
    }

    public static void DressFlowLightChange(Actor actor) => ActorPresentation.ShowDressFlowLight(actor);

    public static void ActorFootPrintStateChange(Actor actor) => actor.ChangeFootPrintState();

    public static void DizzyStateStateChange(Actor actor) => actor.ChangeDizzyState();

    public static void FantasyChange(Actor actor) => actor.OnChangeFantasyState();

    public static void MedalHonorChange(Actor actor) => actor.OnChangeMedalHonorState();

    public static void HaloChange(Actor actor) => actor.OnChangeHaloState();

    public static void MorphChange(Actor actor) => actor.MorphChange();

    public static void ActorTypeIDChange(Actor actor) => actor.ChangeEntity();

    public static void ResetThinkingState(Actor actor) =>
        StaticModuleFunc.SetPlayerThinkingState(actor.ActData.meditationState, actor.GUID);

    public static void ResetShowHudName(Actor actor) => HUDManager.Instance.ResetShowHUDName(actor);

    public static void RedNameStateChange(Actor actor)
    {
        // Passes only for the local player at value 1. Other actors' red names, and a change back
        // to 0, open no box.
        if (actor != ActorManager.Instance.Player || actor.ActData.showRedname != 1) return;
        MsgBoxManager.Instance.ShowMsgBox(new ShowMsgBoxReq
        {
            buttonCount = 1,
            content = TextTable.GetTextByID(RedNameContentText),
            title = TextTable.GetTextByID(RedNameTitleText),
            okBtnText = TextTable.GetTextByID(RedNameButtonText),
        });
    }
}
