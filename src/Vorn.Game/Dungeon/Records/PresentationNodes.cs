using System.Numerics;
using Vorn.Script;

namespace Vorn.Core;

// Nodes for the camera, the background colour, music, stories and the tutorial. Angles are Euler angles in degrees.

/// <summary>The follow camera; <see cref="offsetPos"/> is relative to the player.</summary>
public struct CameraVO
{
    public int id;
    public float fieldOfView;
    public Vector3 offsetPos, angle;
}

public struct CameraStaticVO
{
    public int id;
    public float fieldOfView;
    public Vector3 pos, angle;
}

/// <summary>The main camera's background colour.</summary>
public struct FogSettingVO
{
    public int id;
    public float r, g, b, a;
}

public struct PlayBGMVO
{
    public int id;
    public string? bgmName;
}

public struct StopBGMVO
{
    public int id;
}

[ForScripts]
public struct StoryVO
{
    public int id, storyId;
}

public struct ShowGuideVO
{
    public int id, guideType;
}
