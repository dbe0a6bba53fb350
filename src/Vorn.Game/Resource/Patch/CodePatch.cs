using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using System.Runtime.Loader;
using HarmonyLib;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Replaces game methods at run time with those of a patch assembly. The caller verifies its signature.</summary>
sealed class CodePatch
{
    /// <summary>
    /// Marks a method as patchable: <c>[MethodImpl(CodePatch.Replaceable)]</c>. This disables inlining; otherwise hot callers
    /// would keep running the old code.
    /// </summary>
    public const MethodImplOptions Replaceable = MethodImplOptions.NoInlining;

    const BindingFlags All =
        BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    readonly Harmony harmony = new("vorn.patch");
    readonly Dictionary<MethodBase, MethodInfo> replacements = [];

    /// <summary>Applies all of the patch's replacements, or none of them if any is invalid.</summary>
    public void Load(Stream patch)
    {
        try
        {
            var code = new AssemblyLoadContext("patch").LoadFromStream(patch);
            foreach (var method in code.GetTypes().SelectMany(static type => type.GetMethods(All)))
            {
                if (method.GetCustomAttribute<ReplacesAttribute>() is { } attr) replacements.Add(Find(attr, method), method);
            }
            foreach (var original in replacements.Keys) harmony.Patch(original, transpiler: new HarmonyMethod(EmitCall));
        }
        // The patch was built for a different game build, or is not an assembly.
        catch (Exception e) when (e is not OutOfMemoryException)
        {
            Remove();
            App.Current.Log.Error($"The patch can't be applied: {e.GetBaseException().Message}");
        }
    }

    /// <summary>Restores the original methods.</summary>
    public void Remove()
    {
        harmony.UnpatchAll(harmony.Id);
        replacements.Clear();
    }

    static MethodInfo Find(ReplacesAttribute attr, MethodInfo replacement)
    {
        var signature = replacement.GetParameters().Select(static parameter => parameter.ParameterType).ToArray();
        var original = attr.Type.GetMethods(All).FirstOrDefault(method =>
            method.Name == attr.Method && method.ReturnType == replacement.ReturnType
            && TypesOf(method).SequenceEqual(signature));
        var name = $"{attr.Type.Name}.{attr.Method}";
        if (original == null) throw new MissingMethodException($"{name} doesn't exist with this signature");
        return original.MethodImplementationFlags.HasFlag((MethodImplAttributes)Replaceable)
            ? original
            : throw new NotSupportedException($"{name} isn't marked as replaceable");
    }

    static IEnumerable<Type> TypesOf(MethodInfo method)
    {
        var types = method.GetParameters().Select(static parameter => parameter.ParameterType);
        return method.IsStatic ? types : types.Prepend(method.DeclaringType!);
    }

    /// <summary>Transpiler that emits a method body forwarding all arguments to the replacement.</summary>
    static IEnumerable<CodeInstruction> EmitCall(IEnumerable<CodeInstruction> body, MethodBase original)
    {
        var replacement = Shared.Of<CodePatch>().replacements[original];
        for (var i = 0; i < replacement.GetParameters().Length; i++) yield return new CodeInstruction(OpCodes.Ldarg, (short)i);
        yield return new CodeInstruction(OpCodes.Call, replacement);
        yield return new CodeInstruction(OpCodes.Ret);
    }
}
