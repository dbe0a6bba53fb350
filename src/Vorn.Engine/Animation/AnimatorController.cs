namespace Vorn.Engine;

/// <summary>A named clip of an <see cref="AnimatorController"/>.</summary>
/// <param name="Clip">Null if its bundle was not open; the state then shows the rest pose.</param>
public sealed record AnimatorState(string Name, AnimationClip? Clip, float Speed = 1)
{
    public int NameHash { get; } = Animator.StringToHash(Name);

    /// <summary>The clip's length in seconds, but never 0, since normalized time is relative to it.</summary>
    internal float Length => Clip is { Length: > 0 } ? Clip.Length : 1;
}

/// <summary>The states that an <see cref="Animator"/> can play. States change only when the game asks.</summary>
public sealed class AnimatorController : Asset
{
    readonly Dictionary<int, AnimatorState> states = [];

    /// <param name="defaultState">The name of the state that plays first; null selects the first in the list.</param>
    public AnimatorController(IReadOnlyList<AnimatorState> states, string? defaultState = null)
    {
        foreach (var state in states)
        {
            if (!this.states.TryAdd(state.NameHash, state)) throw new InvalidDataException($"it has two states '{state.Name}'");
        }
        States = states;
        DefaultState = defaultState == null
            ? states.ElementAtOrDefault(0)
            : Find(Animator.StringToHash(defaultState)) ?? throw new InvalidDataException($"it has no state '{defaultState}'");
    }

    public IReadOnlyList<AnimatorState> States { get; }

    public AnimatorState? DefaultState { get; }

    public AnimatorState? Find(int nameHash) => states.GetValueOrDefault(nameHash);

    /// <summary>Reads { "default": name, "states": [{ "name", "clip": reference, "speed" }] }.</summary>
    internal static AnimatorController Read(AssetInput input)
    {
        using var json = input.ReadJson();
        var states = new List<AnimatorState>();
        foreach (var state in json.RootElement.GetProperty("states").EnumerateArray())
        {
            input.Try(state, () => states.Add(new AnimatorState(
                state.GetProperty("name").GetString()!,
                (AnimationClip?)input.Find(state.GetProperty("clip").GetString()!, typeof(AnimationClip)),
                state.TryGetProperty("speed", out var speed) ? speed.GetSingle() : 1)));
        }
        return new AnimatorController(states, json.RootElement.TryGetProperty("default", out var name) ? name.GetString() : null);
    }
}
