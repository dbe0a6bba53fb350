using System.Numerics;

namespace Vorn.Packing;

/// <summary>A skeleton as its source describes it. The order of <see cref="Bones"/> is the order that skins index.</summary>
sealed class Rig(Source source)
{
    public Source Source => source;

    public string Name => source.Name;

    public List<Bone> Bones { get; } = [];

    public List<Limb> Limbs { get; } = [];

    public Skirt? Skirt { get; set; }

    /// <summary>Half the width and length of the ink blot under the figure; null for none.</summary>
    public Vector2? ShadowRadius { get; set; }

    public static string MirrorName(string name) => name[^1] switch
    {
        'R' => name[..^1] + 'L',
        'L' => name[..^1] + 'R',
        _ => name,
    };

    public int? Find(string name) => Bones.FindIndex(bone => bone.Name == name) is >= 0 and var index ? index : null;

    public int ReadBone(WordReader words)
    {
        var name = words.Word();
        return Find(name) ?? throw words.Error($"The skeleton '{Name}' has no bone '{name}'.");
    }

    /// <summary>Reads the name of a limb's hand or foot.</summary>
    public Limb ReadLimb(WordReader words) => RequireLimb(ReadBone(words), words);

    /// <param name="words">Where the error is reported.</param>
    public Limb RequireLimb(int end, WordReader words) =>
        LimbEndingAt(end) ?? throw words.Error($"'{Bones[end].Name}' is not the end of an arm or leg.");

    public Limb? LimbEndingAt(int bone) => Limbs.Find(limb => limb.End == bone);

    /// <summary>The same bone on the other side; a bone in the middle is its own twin.</summary>
    public int Twin(int bone) => Find(MirrorName(Bones[bone].Name)) ?? bone;

    /// <summary>The rest position relative to the parent.</summary>
    public Vector3 Offset(int bone) =>
        Bones[bone].Position - (Bones[bone].Parent is >= 0 and var parent ? Bones[parent].Position : Vector3.Zero);

    /// <summary>The path of the bone's object from the template's root.</summary>
    public string PathOf(int bone) =>
        Bones[bone].Parent is >= 0 and var parent ? $"{PathOf(parent)}/{Bones[bone].ObjectName}" : Bones[bone].ObjectName;
}
