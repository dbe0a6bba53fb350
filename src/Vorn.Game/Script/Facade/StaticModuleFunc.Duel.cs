using System.Runtime.CompilerServices;
using Vorn.Script;

namespace Vorn.Core;

// Robot duels. The fighters' data must be set before the duel's map has loaded.
public static partial class StaticModuleFunc
{
    /// <inheritdoc cref="RobPVPManager.SetCurrentRobInfo"/>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetCurrentRobInfo(int[]? avatarInfo, long[]? intArray, string[]? strArray) =>
        RobPVPManager.Instance.SetCurrentRobInfo(avatarInfo, intArray, strArray);

    /// <inheritdoc cref="RobPVPManager.SetCurrentRobInfo2"/>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetCurrentRobInfo2(int[]? avatarInfo, int[]? partnerAvatarInfo, long[]? intArray, string[]? strArray) =>
        RobPVPManager.Instance.SetCurrentRobInfo2(avatarInfo, partnerAvatarInfo, intArray, strArray);

    /// <inheritdoc cref="RobPVPManager.GetBothSideHPAndHpMax"/>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static ulong[] GetRobHpArray() => RobPVPManager.Instance.GetBothSideHPAndHpMax();

    /// <inheritdoc cref="RobPVPManager.SetLoserDie"/>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetRobPVPLoserDie() => RobPVPManager.Instance.SetLoserDie();
}
