/*
 * Answers target queries without searching: GetTargetsByType returns null and a zero force centre,
 * and no state is kept between calls.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: finds the actors that a skill hits.</summary>
public sealed class SimulateCatchManager
{
    public static SimulateCatchManager Instance => Shared.Of<SimulateCatchManager>();

    public void Init() { }

    public void Update() { }

    public List<Actor>? GetTargetsByType(CatchVO check, out Vector2 forceCenterPos)
    {
        forceCenterPos = Vector2.Zero;
        return null;
    }
}
