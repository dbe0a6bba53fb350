using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: lines that divide a map into sides.</summary>
public abstract class SameSideDealer : AbstractDupInfoDealer
{
    public abstract int CheckIfSameSide(Vector3 curPos);
}
