using System.Numerics;
using Vorn.Engine;

// Stubs for the input, movement and combat classes that the core and session code call. Not implemented yet.
namespace Vorn.Core;

/// <summary>Generates input while auto-battle is on.</summary>
public sealed class AIInput : AbstractInput
{
    public override void Init() { }

    public override void CheckClick() { }

    public override void Destroy() { }
}

public enum EPlayerInputModel
{
    Disable,
    OnLineBattle,
}

public sealed class PlayerIToAController
{
    public static PlayerIToAController Instance => Shared.Of<PlayerIToAController>();

    /// <summary>Records the commands received from keyboard input.</summary>
    internal List<string> ReceivedCommands { get; } = [];

    public void PressButtonDown(int slot) => ReceivedCommands.Add($"press {slot}");

    public void ReleaseButtonUp(int slot) => ReceivedCommands.Add($"release {slot}");

    public void PressJoystrick() => ReceivedCommands.Add("start");

    public void MoveJoystrick(Vector2 way) => ReceivedCommands.Add($"move {way.X},{way.Y}");

    public void ReleaseJoystrick(bool isUp) => ReceivedCommands.Add("stop");

    public void OnPlayerEntityCreate() { }

    public void Zoom(float step) { }

    public void ChangeModel(EPlayerInputModel model) { }
}

public sealed class AlarmManager
{
    public static AlarmManager Instance => Shared.Of<AlarmManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<AlarmManager>();
}

public sealed class SimulateCatchManager
{
    public static SimulateCatchManager Instance => Shared.Of<SimulateCatchManager>();

    public void Init() { }

    public void Update() { }
}

public sealed class SkillsOnPlayerManager
{
    public static SkillsOnPlayerManager Instance => Shared.Of<SkillsOnPlayerManager>();

    public void Init() { }

    public void ApplyCacheAIState() { }

    public void UpdateSkillsInTransState() { }

    public void AnalyseAllAICanUseSkills() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<SkillsOnPlayerManager>();
}

public sealed class BuffInfo(int poolIndex)
{
    public int poolIndex { get; } = poolIndex;

    public int buffId { get; set; }

    public void ResetData() => buffId = 0;
}

public sealed class BuffChanges;
