/*
 * Takes the sources folder by folder, where one skeleton serves the figures and clips beside it.
 * Compile reports folders that break this rule, then reads each skeleton into a rig that the three
 * Emit methods share. Bone names and paths come from that rig in the template as well as in the
 * baked tracks, so the two agree.
 */
using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Compiles each skeleton, with the figures and clips in its folder, to what the game loads for an actor: the bone template,
/// the animator with its clips, and a mesh and material for each part.
/// </summary>
sealed class FigureCompiler : ISourceCompiler
{
    const string SkeletonKind = "skeleton", FigureKind = "figure", ClipsKind = "clips";

    public IReadOnlyList<string> Kinds => [SkeletonKind, FigureKind, ClipsKind];

    public void Compile(SourceSet sources)
    {
        var skeletons = sources.OfKind(SkeletonKind).ToLookup(FolderOf);
        // A lookup returns an empty group for an unknown folder, so this catches folders with no
        // skeleton as well as those with two or more. Each source in such a folder gets the
        // problem.
        foreach (var source in Kinds.SelectMany(sources.OfKind).Where(source => skeletons[FolderOf(source)].Count() != 1))
        {
            sources.Problems.Add(source.ProblemAt(0, 0, "This folder needs exactly one skeleton."));
        }
        sources.ForEach(SkeletonKind, skeleton =>
        {
            var rig = RigSyntax.Read(skeleton);
            EmitBoneTemplate(sources, rig);
            EmitAnimator(sources, rig, Beside(ClipsKind));
            EmitParts(sources, rig, Beside(FigureKind));

            List<Source> Beside(string kind) => sources.OfKind(kind).FindAll(source => FolderOf(source) == FolderOf(skeleton));
        });
    }

    static string? FolderOf(Source source) => Path.GetDirectoryName(source.Path);

    static void EmitBoneTemplate(SourceSet sources, Rig rig)
    {
        var id = ActorAssets.BoneTemplateId(rig.Name);
        // The blot is added beside the root bone and not below it, so it doesn't inherit the
        // root's motion. This is why ClipBaker gives it a track of its own.
        var children = new JsonArray(Node(0));
        if (rig.ShadowRadius is { } radius) children.Add(InkBlot.Emit(sources, rig.Source, id, radius));
        var paths = Enumerable.Range(0, rig.Bones.Count).Select(rig.PathOf);
        sources.EmitJson($"{id}.template.json", rig.Source, new JsonObject
        {
            ["Skeleton"] = new JsonObject { ["bones"] = AssetJson.Of(paths) },
            ["Animator"] = new JsonObject(),
            ["children"] = children,
        });

        // Builds the tree from the flat list of bones by calling itself for the children of each
        // bone. Positions are offsets from the parent, and a bone without children ends the
        // recursion with an empty array.
        JsonObject Node(int bone) => new()
        {
            ["name"] = rig.Bones[bone].ObjectName,
            ["position"] = AssetJson.Of(rig.Offset(bone)),
            ["children"] = new JsonArray(
                [.. Enumerable.Range(0, rig.Bones.Count).Where(child => rig.Bones[child].Parent == bone).Select(Node)]),
        };
    }

    static void EmitAnimator(SourceSet sources, Rig rig, List<Source> files)
    {
        var clips = new ClipSyntax(rig).Read(files);
        foreach (var (state, clip) in clips)
        {
            var id = ActorAssets.ClipId(rig.Name, state);
            // The length is set here and not in the callback below, so it doesn't depend on when
            // the clip is baked.
            sources.ClipLengths[id] = clip.Length;
            // A clip can use poses from any of the files, and its postures depend on the skeleton,
            // so all of them are listed as its sources.
            sources.Bake($"{id}.clip", [.. files, rig.Source], () => ClipFormat.Write(ClipBaker.Bake(clip)));
        }
        ActorAssets.EmitAnimator(sources, rig.Source, rig.Name, clips.Keys);
    }

    static void EmitParts(SourceSet sources, Rig rig, List<Source> files)
    {
        // With no painted part, the shared painting is null and the parts stay plain.
        var parts = new ModelSyntax(sources, rig).Read(files);
        // The game draws a plain part together with any painted one, in the material of whichever comes first.
        var painting = parts.Find(static part => part.Painting != null)?.Painting;
        foreach (var part in parts)
        {
            (part with { Painting = part.Painting ?? painting }).Emit(sources, [.. files, rig.Source]);
            ActorAssets.EmitPart(sources, part.Source, part.Name);
        }
    }
}
