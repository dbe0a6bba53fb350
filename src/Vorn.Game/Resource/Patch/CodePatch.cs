using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using System.Runtime.Loader;
using HarmonyLib;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The methods that a patch has replaced in this process. Its loader has made sure where it comes from.</summary>
sealed class CodePatch
{
    /// <summary>
    /// Marks what a patch may replace: <c>[MethodImpl(CodePatch.Replaceable)]</c>. Such a method is never inlined, or those
    /// who called it often would go on with the old one.
    /// </summary>
    public const MethodImplOptions Replaceable = MethodImplOptions.NoInlining;

    const BindingFlags All =
        BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    readonly Harmony harmony = new("vorn.patch");
    readonly Dictionary<MethodBase, MethodInfo> replacements = [];

    /// <summary>Replaces all that the patch has a replacement for, or nothing if there is a fault in it.</summary>
    public void Load(Stream patch)
    {
        try
        {
            var code = new AssemblyLoadContext("patch").LoadFromStream(patch);
            foreach (var method in code.GetTypes().SelectMany(static type => type.GetMethods(All)))
            {
                if (method.GetCustomAttribute<ReplacesAttribute>() is { } mark) replacements.Add(Find(mark, method), method);
            }
            foreach (var original in replacements.Keys) harmony.Patch(original, transpiler: new HarmonyMethod(Call));
        }
        // It was made for another build of the game, or is no code at all.
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            Remove();
            App.Current.Log.Error($"The patch doesn't fit: {e.GetBaseException().Message}");
        }
    }

    /// <summary>The game's own methods run again.</summary>
    public void Remove()
    {
        harmony.UnpatchAll(harmony.Id);
        replacements.Clear();
    }

    static MethodInfo Find(ReplacesAttribute mark, MethodInfo replacement)
    {
        var taken = replacement.GetParameters().Select(static parameter => parameter.ParameterType).ToArray();
        var original = mark.Type.GetMethods(All).FirstOrDefault(method =>
            method.Name == mark.Method && method.ReturnType == replacement.ReturnType && TypesOf(method).SequenceEqual(taken));
        var name = $"{mark.Type.Name}.{mark.Method}";
        if (original == null) throw new MissingMethodException($"there is no such {name}");
        return original.MethodImplementationFlags.HasFlag((MethodImplAttributes)Replaceable)
            ? original
            : throw new NotSupportedException($"{name} isn't marked as replaceable");
    }

    static IEnumerable<Type> TypesOf(MethodInfo method)
    {
        var types = method.GetParameters().Select(static parameter => parameter.ParameterType);
        return method.IsStatic ? types : types.Prepend(method.DeclaringType!);
    }

    /// <summary>The new body of a method hands all that it gets to the replacement.</summary>
    static IEnumerable<CodeInstruction> Call(IEnumerable<CodeInstruction> body, MethodBase original)
    {
        var replacement = Shared.Of<CodePatch>().replacements[original];
        for (var i = 0; i < replacement.GetParameters().Length; i++) yield return new CodeInstruction(OpCodes.Ldarg, (short)i);
        yield return new CodeInstruction(OpCodes.Call, replacement);
        yield return new CodeInstruction(OpCodes.Ret);
    }
}
