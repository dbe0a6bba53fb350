using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Hides pooled objects by moving them far away, which is cheaper than deactivating them.</summary>
static class Parking
{
    /// <summary>Metres down each axis.</summary>
    const float Offset = 2000;

    /// <summary>Hiding always moves the object; showing moves it back only if it is parked.</summary>
    public static void SetVisible(Transform transform, bool visible)
    {
        if (!visible) transform.Position -= new Vector3(Offset);
        else if (transform.Position.X <= -Offset / 2) transform.Position += new Vector3(Offset);
    }
}
