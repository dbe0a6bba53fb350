using Vorn.Core;

namespace Vorn.Game.Tests;

/// <summary>A map that runs at once and loads nothing, for tests of code that only asks whether a map is running.</summary>
sealed class EmptyMap : AbstractDupProgress
{
    public static void Start()
    {
        var level = LevelManager.Instance;
        level.CurDupType = EdupTypeECont.Outdoor;
        level.Progresses[level.CurDupType] = new EmptyMap();
        level.EnterScene();
    }

    public override void OnEnter() => IsRunning = true;

    public override void OnExit(string reason) { }

    public override void DoWhenResLoadFinish() { }
}
