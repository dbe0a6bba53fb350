using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Turns each story of the ".stories" sources into the template "story/NAME", with its clip and controller. Runs after the
/// compilers of entities, props and effects. The syntax is documented in Content/story/README.md.
/// </summary>
sealed class StoryCompiler : ISourceCompiler
{
    const string Kind = "stories", State = "play";

    public IReadOnlyList<string> Kinds => [Kind];

    public bool NeedsEarlierResults => true;

    public void Compile(SourceSet sources) =>
        sources.ForEach(Kind, source => Statement.Parse(source).ForEach(statement => Emit(sources, statement)));

    static void Emit(SourceSet sources, Statement story)
    {
        if (story.Keyword != "story") throw story.UnknownKeyword();
        var words = story.Arguments();
        var id = $"story/{words.Word()}";
        if (sources.FindAsset(id) != null) throw words.Error("A story has this name already.");
        var length = words.Positive();
        words.ExpectEnd();

        var nodes = new StorySyntax(sources, length).ReadNodes(story);
        var clip = new AnimationClip
        {
            Length = length,
            Transforms = [.. nodes.Select(static node => node.Path?.ToTrack(node.Name)).OfType<TransformTrack>()],
            Toggles = [.. nodes.Select(static node => node.ToToggle())],
        };
        // One bundle holds all three, because the game loads a story without any dependencies.
        sources.Emit($"{id}.bundle/clip.clip", story.Source, () => ClipFormat.Write(clip));
        var controller = AssetJson.Controller([State], State, _ => $"{id}#clip.clip");
        sources.EmitJson($"{id}.bundle/controller.controller.json", story.Source, controller);
        sources.EmitJson($"{id}.template.json", story.Source, new JsonObject
        {
            [nameof(Animator)] = new JsonObject { ["controller"] = $"{id}#controller.controller.json" },
            ["children"] = new JsonArray([.. nodes.Select(static node => node.ToJson())]),
        });
    }
}
