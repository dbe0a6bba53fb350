using Vorn.Engine;

namespace Vorn.Core;

// The sounds and camera shakes of a motion. Times are in seconds. An entry with a skill id above 0 fires when the hit range
// with that id strikes; any other entry fires by time.

public record struct BindAudioVO
{
    public bool destoryWhenSkillFinish;
    public string? soundName;
    public float castTime;

    /// <summary>How long the sound may play; a sound with 0 is skipped.</summary>
    public float lastTime;

    public int belongSkillID;
    public float delayTime;
}

public record struct CamShakeVO
{
    public int id;

    /// <summary>From the start of the motion.</summary>
    public float delayTime;

    /// <summary>The camera's offset in metres, by the time since the shake began.</summary>
    public AnimationCurve? xCurve, yCurve, zCurve;

    /// <summary>The curves follow the camera's axes instead of the world's.</summary>
    public bool localByCamera;

    public int belongskillID;
}
