using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

/// <summary>A map that starts at once and loads nothing, for tests of code that only asks whether a map is running.</summary>
sealed class EmptyMap : AbstractDupProgress
{
    public static void Start()
    {
        var level = LevelManager.Instance;
        // The only type that doesn't wait for the server.
        level.CurDupType = EdupTypeECont.Guide;
        level.Progresses[level.CurDupType] = new EmptyMap();
        level.EnterScene();
        level.LoadingProgress = 1;
        level.Update();
    }

    public override void OnEnter() { }

    public override void OnExit(string reason) { }

    public override void DoWhenResLoadFinish() { }

    public override void ReallyStart() { }
}
