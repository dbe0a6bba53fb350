using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: behaves like a map without nodes.</summary>
public sealed class DupDataManager
{
    public static DupDataManager Instance => Shared.Of<DupDataManager>();

    public Vector3 GetPosByID(int id) => Vector3.Zero;

    public int GetSceneAIID(int nodeId) => 0;

    public string GetCampName(int campId) => "";

    public string GetCampServerName(int campId) => "";

    public Vector3 CheckBlockWallClampPos(Vector3 curPos, Vector3 pos) => pos;

    public bool CheckIfIsInRange(Actor actor) => false;
}
