using System.Runtime.CompilerServices;
using Vorn.Script;

namespace Vorn.Core;

// The player and other actors.
public static partial class StaticModuleFunc
{
    // Peak level display. Despite its name, the parameter is the player's ordinary level.

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string GetPeakLvlIcon(int peakLvl) => PeakLvlTable.GetPeakLvlIcon(peakLvl);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int GetPeakDecreaseLvl(int peakLvl) => PeakLvlTable.GetPeakDecreaseLvl(peakLvl);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static string? GetPeakLvlName(int peakLvl) => PeakLvlTable.GetPeakLvlName(peakLvl);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetExpGuardValue(bool value) => BagManager.Instance.SetExpGuardValue(value);
}
