// A stub for the video class that start-up calls. Not implemented yet: nothing plays.
namespace Vorn.Core;

public sealed class VideoManager
{
    /// <summary>Null until a panel creates an instance.</summary>
    public static VideoManager? Instance => null;

    public void PlayVideo(string name) { }

    public void SetFinishCallBack(Action callBack) { }

    public bool IsAlive() => false;
}
