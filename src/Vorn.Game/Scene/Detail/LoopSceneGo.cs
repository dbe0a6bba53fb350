using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>One copy in a column that scrolls vertically: a copy that leaves at one end re-enters at the other.</summary>
public sealed class LoopSceneGo : Component
{
    Vector3 orgPos, downPos, topPos;
    bool isInitialized;

    /// <summary>This copy's index in the column, 0 at the bottom.</summary>
    [Saved] public int index { get; set; }
    [Saved] public int totalCount { get; set; }

    /// <summary>The distance between neighbouring copies.</summary>
    [Saved] public float height { get; set; }

    /// <summary>Metres per second; negative moves down.</summary>
    [Saved] public float speed { get; set; }

    public void Init(int index, int totalCount, float height, float speed)
    {
        this.index = index;
        this.totalCount = totalCount;
        this.height = height;
        this.speed = speed;
        orgPos = Transform.Position;
        isInitialized = true;
        downPos = GetPosByIndex(0);
        topPos = GetPosByIndex(totalCount - 1);
    }

    public Vector3 GetPosByIndex(int inputIndex) => orgPos + new Vector3(0, height * (inputIndex - index), 0);

    public void OnReset()
    {
        if (isInitialized) Transform.Position = orgPos;
    }

    /// <summary>A copy that comes with a template starts by itself, once the scene has placed it.</summary>
    protected override void OnFirstFrame()
    {
        if (!isInitialized && totalCount > 0) Init(index, totalCount, height, speed);
    }

    protected override void OnUpdate()
    {
        if (!isInitialized) return;
        var position = Transform.Position;
        position.Y += speed * App.Clock.Delta;
        if (position.Y > topPos.Y + height) position.Y = downPos.Y;
        else if (position.Y < downPos.Y - height) position.Y = topPos.Y;
        Transform.Position = position;
    }
}
