using Vorn.Engine;
using Vorn.UI;

// What of other subsystems the tables call, until it is built.
namespace Vorn.Core;

/// <summary>Members that classes don't have yet. Each gives way to the real one as soon as there is one.</summary>
static class StandInMembers
{
    public static void UpdateActorMaxShowCount(this ActorManager actors, int[]?[] arrInt) { }

    public static void UpdateActorModelMaxShowCount(this ActorManager actors, int count) { }
}

public sealed class FlynumManager
{
    public static FlynumManager Instance => Shared.Of<FlynumManager>();

    public void ChangeLanaguge() { } // sic
}

public sealed class MainIconManager
{
    public static MainIconManager Instance => Shared.Of<MainIconManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() { }

    public void ChangeLanguage() { }
}
