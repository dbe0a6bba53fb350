// Stubs for the input, movement and combat classes that the core and session code call. Not implemented yet.
namespace Vorn.Core;

/// <summary>Generates input while auto-battle is on.</summary>
public sealed class AIInput : AbstractInput
{
    public override void Init() { }

    public override void CheckClick() => PlayerIToAController.Instance.PlayerAIPerFrame();

    public override void Destroy() { }
}

public sealed class AlarmManager
{
    public static AlarmManager Instance => Shared.Of<AlarmManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<AlarmManager>();
}

public sealed class BuffInfo(int poolIndex)
{
    public int poolIndex { get; } = poolIndex;

    public int buffId { get; set; }

    public void ResetData() => buffId = 0;
}

public sealed class BuffChanges;
