using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>A figure put together from the same assets, and in the same way, as the game builds an actor.</summary>
sealed class Figure : Component
{
    // The clips that a rider or wings play during a clip of the figure that carries them.
    static readonly Dictionary<string, string> PassengerStates = new()
    {
        ["idle"] = "idlerider",
        ["run"] = "runrider",
        ["run_wing"] = "run",
    };

    readonly List<Figure> passengers = [];
    Mesh? skin;

    public Animator Animator => Object.Get<Animator>()!;

    /// <summary>The longest side of the bounds at rest, in metres.</summary>
    public float Size => Enumerable.Range(0, 3).Max(axis => (skin!.Bounds.Max - skin.Bounds.Min)[axis]);

    public int TriangleCount => skin!.Submeshes.Sum(static indices => indices.Length) / 3;

    Transform Socket => Transform.FindDeep("ride") ?? Transform.FindDeep("Bone_wing") ?? Transform;

    /// <summary>The name of each figure that has a body part, such as "person_sword".</summary>
    public static IEnumerable<string> AllNames() =>
        Directory.EnumerateFiles(Path.Combine(Art.Folder, "world", "actor", "part"), "part_*0.bndl")
            .Select(static file => Path.GetFileName(file)["part_".Length..^"0.bndl".Length]).Order(StringComparer.Ordinal);

    /// <param name="look">
    /// A figure's name, then optionally another head, weapons, wings, a rider and a <see cref="Glows"/> name:
    /// "person_sword+sword_1+wave", "person_caster+wings_crane", "deer_sika+person_sword".
    /// </param>
    public static Figure Create(string look, Transform parent)
    {
        var words = look.Split('+');
        var (name, skeleton) = (words[0], words[0].Split('_')[0]);
        var extras = words.Skip(1).Where(static word => !Glows.ByName.ContainsKey(word))
            .ToLookup(word => word.StartsWith(skeleton, StringComparison.Ordinal));
        var figure = Art.Find<SceneObject>($"actor/go/bone_{skeleton}").Copy(parent).Add<Figure>();
        figure.Animator.Controller = Art.Find<AnimatorController>($"actor/animator/atrl_charactor_{skeleton}");
        figure.Wear([name + "0", extras[true].FirstOrDefault(name + "1")]);
        var carried = extras[false].Intersect(AllNames()).ToList();
        figure.passengers.AddRange(carried.Select(other => Create(other, figure.Socket)));
        foreach (var (weapon, hand) in extras[false].Where(word => !carried.Contains(word)).Zip(PropInstance.boneNames[..2]))
        {
            Art.Find<SceneObject>($"actor/go/{weapon}").Copy(figure.Transform.FindDeep(hand));
        }
        foreach (var glow in words.Where(Glows.ByName.ContainsKey))
        {
            Glows.ByName[glow](figure.Object.Get<SkinnedMeshRenderer>()!.Material!);
        }
        return figure;
    }

    public void Play(string state, float normalizedTime = 0)
    {
        Animator.Play(state, normalizedTime);
        var wanted = PassengerStates.GetValueOrDefault(state, "idle");
        foreach (var other in passengers) other.Play(other.Animator.HasState(wanted) ? wanted : "idle", normalizedTime);
    }

    /// <summary>Stops at a moment of a clip.</summary>
    public void Freeze(string state, float normalizedTime)
    {
        Play(state, normalizedTime);
        foreach (var figure in passengers.Append(this))
        {
            figure.Animator.Update(0);
            figure.Animator.Enabled = false;
        }
    }

    protected override void OnDestroyed() => skin?.Destroy();

    void Wear(string[] partNames)
    {
        var parts = partNames.Where(static name => File.Exists(Path.Combine(Art.Folder, $"world/actor/part/part_{name}.bndl")))
            .Select(static name => Art.Find<PartAsset>($"actor/part/part_{name}")).ToList();
        var renderer = Object.Add<SkinnedMeshRenderer>();
        var meshes = parts.ConvertAll(static part => Art.Find<Mesh>($"actor/mesh/{part.meshName}"));
        renderer.Mesh = skin = Mesh.Combine(meshes, merge: false);
        renderer.SharedMaterials = [.. parts.Select(static part => Art.Find<Material>($"actor/mat/{part.matName}"))];
    }
}
