namespace Vorn.Engine;

/// <summary>Each object is on one layer; cameras and lights select layers with a mask.</summary>
[Flags]
public enum Layers
{
    None = 0,
    Default = 1 << 0,
    UI = 1 << 1,
    Map = 1 << 2,
    Player = 1 << 3,
    Actor = 1 << 4,
    Always = 1 << 5,
    High = 1 << 6,
    Middle = 1 << 7,
    Low = 1 << 8,
    Custom = 1 << 9,
    All = (1 << 10) - 1,
}
