using System.Runtime.InteropServices;

namespace Vorn.Navigation;

/// <summary>Lengths in metres. The native layer declares the same fields in the same order.</summary>
/// <param name="AgentRadius">The distance that the mesh keeps from edges and obstacles.</param>
/// <param name="MaxSlope">In degrees.</param>
/// <param name="MaxHeightError">How far the detail triangles may stray from the ground.</param>
/// <param name="MinIslandArea">Smaller separate patches are dropped.</param>
[StructLayout(LayoutKind.Sequential)]
readonly record struct BakeSettings(
    float CellSize, float CellHeight, float AgentRadius, float AgentHeight, float MaxClimb, float MaxSlope, float MaxEdgeLength,
    float MaxHeightError, float MinIslandArea);
