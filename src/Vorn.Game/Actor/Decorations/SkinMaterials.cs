using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The private materials of one model's skin. A change of clothes replaces them with fresh ones, so they are read from the
/// renderer each time and never kept.
/// </summary>
sealed class SkinMaterials
{
    SkinnedMeshRenderer? renderer;
    Material?[]? previous;

    public Material?[] All => renderer.Exists() ? renderer.Materials : [];

    public static bool IsBody(Material material) => LastCharacter(material) == '0';

    public static bool IsHead(Material material) => LastCharacter(material) == '1';

    /// <param name="skin">Null for no materials.</param>
    public void Bind(SkinnedMeshRenderer? skin)
    {
        renderer = skin;
        previous = All;
    }

    /// <summary>Returns true once after the materials were replaced; the caller then writes its values again.</summary>
    public bool TakeChange()
    {
        var before = previous;
        previous = All;
        return previous != before;
    }

    static char LastCharacter(Material material)
    {
        var name = material.Name.AsSpan();
        if (name.EndsWith(Renderer.InstanceSuffix, StringComparison.Ordinal)) name = name[..^Renderer.InstanceSuffix.Length];
        return name.IsEmpty ? default : name[^1];
    }
}
