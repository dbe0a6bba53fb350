/*
 * Forwards script calls to two managers, which own all the state: SkillsOnPlayerManager for skills
 * and automatic battle, BattleTargetManager for choosing and querying the target.
 */
using System.Runtime.CompilerServices;
using Vorn.Script;

namespace Vorn.Core;

// The player's skill lists and targets.
public static partial class StaticModuleFunc
{
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static SkillsOnPlayerManager GetSkillsOnPlayerMangager() => SkillsOnPlayerManager.Instance; // sic

    /// <summary>Switches automatic battle on or off.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ChangeAIState(bool active) => SkillsOnPlayerManager.Instance.ChangeAIState(active, force: false);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void HandSelectLockedTarget(uint uid) => BattleTargetManager.Instance.HandSelectLockedTarget(uid);

    /// <summary>
    /// Goes through the same hand selection as the uid version, using the overload that takes an
    /// actor. Null is passed on unchanged.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetSelectLockedTarget(Actor? actor) => BattleTargetManager.Instance.HandSelectLockedTarget(actor);

    /// <summary>
    /// Asks the manager afresh on each call, so the answer holds only for that moment.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsExistBattleTarget() => BattleTargetManager.Instance.GetTarget() != null;

    /// <inheritdoc cref="BattleTargetManager.TabTip"/>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool TabTargetTip() => BattleTargetManager.Instance.TabTip();
}
