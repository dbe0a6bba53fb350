/*
 * Resolves the words of an entity source to assets and table keys, and throws at the word when
 * there is no match. One EntityContent serves a whole compilation, so a skeleton is parsed once
 * and its SkeletonOutline is shared by the entities that name it. The outline then resolves bones
 * and clips without going back to the assets, except that a clip's length is read when the clip is
 * first used.
 */
using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads the names in an entity source and checks that the content has what they refer to.</summary>
sealed class EntityContent(SourceSet sources)
{
    readonly Dictionary<string, SkeletonOutline> skeletons = [];

    public SkeletonOutline ReadSkeleton(WordReader words)
    {
        var name = words.Word();
        if (skeletons.TryGetValue(name, out var known)) return known;
        var template = Json(ActorAssets.BoneTemplateId(name)) ?? throw words.Error($"There is no skeleton '{name}'.");
        var controller = Json(ActorAssets.ControllerId(name)) ?? throw words.Error($"Skeleton '{name}' has no controller.");
        // A state lasts its clip's length divided by its speed, which is 1 if absent: a clip of
        // 1.2 s at speed 2 gives 0.6 s. Two states of the same name make ToDictionary throw.
        var states = controller["states"]!.AsArray().ToDictionary(
            static state => (string)state!["name"]!,
            state => new Lazy<float>(() => ClipLength((string)state!["clip"]!) / ((float?)state["speed"] ?? 1)));
        // Only a skeleton that has both template and controller gets here, so a failed lookup is
        // not cached.
        return skeletons[name] = new SkeletonOutline(name, [.. NodeNames(template)], states);
    }

    public string ReadPart(WordReader words) => ReadAsset(words, "part", ActorAssets.PartPrefix);

    public string ReadProp(WordReader words) => ReadAsset(words, "prop", "actor/goref/");

    public string ReadEffect(WordReader words) => ReadAsset(words, "effect", "fx/go/");

    public string ReadSound(WordReader words) => ReadAsset(words, "sound", "audio/");

    public int ReadSkill(WordReader words) => sources.Tables.ReadKey(words, "skillsumecontcs");

    public int ReadSkillEffect(WordReader words) => sources.Tables.ReadKey(words, "skilleffectecontcs");

    /// <summary>
    /// Walks the tree below the given node; the root's own name is not included, so it cannot be
    /// used as a bone.
    /// </summary>
    static IEnumerable<string> NodeNames(JsonNode node) => (node["children"]?.AsArray() ?? [])
        .SelectMany(static child => NodeNames(child!).Append((string?)child!["name"] ?? ""));

    string ReadAsset(WordReader words, string what, string prefix)
    {
        var name = words.Word();
        // Returns the name without the prefix, as the records store it.
        return sources.FindAsset(prefix + name) != null ? name : throw words.Error($"There is no {what} '{name}'.");
    }

    /// <summary>
    /// Prefers a length that is already known, and parses the clip's bytes only otherwise.
    /// </summary>
    float ClipLength(string id) => sources.ClipLengths.TryGetValue(id, out var known)
        ? known
        : ClipFormat.Read(sources.FindAsset(id)?.Bytes ?? throw new SourceException($"There is no clip '{id}'.")).Length;

    JsonNode? Json(string id) => sources.FindAsset(id) is { } source ? JsonSource.Parse(source) : null;
}

/// <summary>What entities need to know about a skeleton, whichever kind of source it came from.</summary>
/// <param name="StateLengths">Seconds by animator state; lazy, because reading a clip may generate it.</param>
sealed record SkeletonOutline(string Name, HashSet<string> Bones, Dictionary<string, Lazy<float>> StateLengths)
{
    public string ReadBone(WordReader words)
    {
        var bone = words.Word();
        return Bones.Contains(bone) ? bone : throw words.Error($"Skeleton '{Name}' has no bone '{bone}'.");
    }

    /// <summary>
    /// Taking the value forces the lazy length, so only clips that an entity uses are ever read.
    /// </summary>
    public (string Name, float Length) ReadClip(WordReader words)
    {
        var clip = words.Word();
        return StateLengths.TryGetValue(clip, out var length)
            ? (clip, length.Value)
            : throw words.Error($"Skeleton '{Name}' has no clip '{clip}'.");
    }
}
