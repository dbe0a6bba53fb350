using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: walls that the server raises and lowers.</summary>
public abstract class BlockWallDealer : AbstractDupInfoDealer
{
    public abstract Vector3 GetPosInClampAera(Vector3 curPos, Vector3 targetPos); // sic
}
