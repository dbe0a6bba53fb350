using System.Reflection;
using System.Reflection.Emit;
using Vorn.Core;
using Vorn.Script;

namespace Vorn.Game.Tests;

public sealed class ReplaceableTests
{
    /// <summary>
    /// A code patch fixes the game by replacing its entry points: methods called by scripts, message handlers, and the managers'
    /// per-frame updates.
    /// </summary>
    [Fact]
    public void Every_entry_point_can_be_patched()
    {
        using var stage = new GameStage();
        stage.BootToLogin();
        var entries = typeof(StaticModuleFunc).GetMethods().Where(method => method.IsDefined(typeof(ForScriptsAttribute)));
        var handlers = RegisteredHandlers.Network.Select(entry => entry.Handler.Method);
        var steps = ManagerSteps.Update.Concat(ManagerSteps.LateUpdate).Select(step => FindCalled(step.Method));
        var missing = entries.Concat(handlers).Concat(steps)
            .Where(method => method.DeclaringType!.Assembly == typeof(CodePatch).Assembly && !IsEmpty(method))
            .Where(method => !method.MethodImplementationFlags.HasFlag((MethodImplAttributes)CodePatch.Replaceable))
            .Select(method => $"{method.DeclaringType!.Name}.{method.Name}").Distinct().ToArray();
        Assert.True(missing.Length == 0, $"[MethodImpl(CodePatch.Replaceable)] is missing on {string.Join(", ", missing)}.");
    }

    /// <summary>Returns the last method that a step calls: Update in "Manager.Instance.Update()".</summary>
    static MethodBase FindCalled(MethodInfo step)
    {
        var code = step.GetMethodBody()!.GetILAsByteArray()!;
        const int tokenLength = 4;
        // The opcode's value can also occur inside a token, so check that a method token follows it.
        const byte methodDefTable = 0x06, memberRefTable = 0x0A;
        var call = Enumerable.Range(0, code.Length - tokenLength)
            .Last(i => code[i] == OpCodes.Callvirt.Value && code[i + tokenLength] is methodDefTable or memberRefTable);
        return step.Module.ResolveMethod(BitConverter.ToInt32(code, call + 1))!;
    }

    /// <summary>True for a stub of a feature that is not implemented yet.</summary>
    static bool IsEmpty(MethodBase method) =>
        method.GetMethodBody()!.GetILAsByteArray()!.All(code => code == OpCodes.Nop.Value || code == OpCodes.Ret.Value);
}
