/*
 * Builds clips from the statements of several sources, sorted so that poses come first, then
 * clips, then variants. These steps share the dictionary of poses, in which ReadVariant swaps one
 * entry while it reads a clip again. ReadClip passes the pose of each key on as the start of the
 * next, so a key only needs to state what changes. Names stay registered after Read, so an
 * instance serves a single call.
 */
namespace Vorn.Packing;

/// <summary>Reads the ".clips" sources of one skeleton. The syntax is described in world/Content/actor/README.md.</summary>
sealed class ClipSyntax(Rig rig)
{
    const float MaxLength = 60;

    /// <summary>
    /// Also the order of reading. An unknown keyword has the index -1, so it sorts first and is
    /// rejected before any pose is read.
    /// </summary>
    static readonly string[] Keywords = ["pose", "clip", "variant"];

    readonly Dictionary<string, Pose> poses = new() { ["rest"] = Pose.Rest(rig) };
    readonly Dictionary<string, Statement> clipStatements = [];

    /// <summary>Returns the clips by state. Poses are read first and variants last, so they can be in any of the files.</summary>
    public OrderedDictionary<string, Clip> Read(IEnumerable<Source> sources)
    {
        var clips = new OrderedDictionary<string, Clip>();
        // The sort is stable, so poses keep their written order, and one can build only on those
        // before it.
        foreach (var statement in sources.SelectMany(Statement.Parse).OrderBy(static item => Keywords.IndexOf(item.Keyword)))
        {
            if (!Keywords.Contains(statement.Keyword)) throw statement.UnknownKeyword();
            var words = statement.Arguments();
            var name = words.Word();
            var isNew = statement.Keyword switch
            {
                "pose" => poses.TryAdd(name, ReadPose(statement, words, poses["rest"])),
                "clip" => clipStatements.TryAdd(name, statement) && clips.TryAdd(name, ReadClip(statement)),
                _ => clips.TryAdd(name, ReadVariant(words)),
            };
            if (!isNew) throw statement.Error($"The name '{name}' is already taken.");
        }
        return clips;
    }

    /// <summary>Reads "CLIP POSE OTHER": that clip again, with the other pose wherever it names the first.</summary>
    Clip ReadVariant(WordReader words)
    {
        // Variants are not in this dictionary, so a variant can't be made from another variant.
        var original = words.Reference("clip", clipStatements.GetValueOrDefault);
        var (replacedName, replaced) = (words.Peek!, FindPose(words));
        // This reaches the keys that name the pose, and the start of the clip if it is "rest".
        // Poses built from it earlier keep their values, because they were worked out when they
        // were read.
        poses[replacedName] = FindPose(words);
        words.ExpectEnd();
        var clip = ReadClip(original);
        poses[replacedName] = replaced;
        return clip;
    }

    Clip ReadClip(Statement statement)
    {
        var words = new WordReader(statement, start: 2);
        var clip = new Clip(rig, words.Number(), words.Accept("loop"));
        if (clip.Length is <= 0 or > MaxLength) throw words.Error($"A clip lasts up to {MaxLength} seconds.");
        if (words.Accept("speed")) clip.Speed = words.Number();
        words.ExpectEnd();
        var pose = poses["rest"];
        foreach (var child in statement.Children)
        {
            if (child.Keyword == "key") pose = ReadKey(clip, child, pose);
            else if (child.Keyword == "step") clip.Steps.Add(Step.Read(rig, child.Arguments()));
            else throw child.UnknownKeyword();
        }
        // Clip.Sample starts from the last key at or before the sampled time, so there must be one
        // at 0. The pattern also fails for a clip without keys.
        if (clip.Keys is not [{ Time: 0 } first, ..]) throw statement.Error("A clip needs a key at 0.");
        // A loop of 1.2 s with keys at 0 and 0.6 gets its first posture again at 1.2, reached with
        // the first key's ease. A loop with its own key at the end keeps that one.
        if (clip.Loops && clip.Keys[^1].Time < clip.Length) clip.Keys.Add(first with { Time = clip.Length });
        return clip;
    }

    Pose ReadKey(Clip clip, Statement statement, Pose previous)
    {
        var words = statement.Arguments();
        var time = words.Number();
        if (time > clip.Length) throw words.Error("This key is after the end of the clip.");
        if (clip.Keys is [.., var last] && time <= last.Time) throw words.Error("Keys must be in order of time.");
        var ease = words.Peek is "in" or "out" or "linear" ? words.Choice<Ease>() : Ease.Smooth;
        var pose = ReadPose(statement, words, previous);
        clip.Keys.Add(new PoseKey(time, ease, Posture.Of(rig, pose)));
        return pose;
    }

    /// <summary>Reads "[POSE] [mirror]" and the changes below the statement.</summary>
    Pose ReadPose(Statement statement, WordReader words, Pose start)
    {
        if (words.Peek is not (null or "mirror")) start = FindPose(words);
        // Mirroring comes before the changes, so "armR" below the statement means the right arm of
        // the mirrored pose.
        if (words.Accept("mirror")) start = start.Mirrored(rig);
        words.ExpectEnd();
        return statement.Children.Aggregate(start, (pose, change) => pose.With(rig, change));
    }

    Pose FindPose(WordReader words) => words.Reference("pose", poses.GetValueOrDefault);
}
