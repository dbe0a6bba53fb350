/*
 * Drives the big map by forwarding calls to the MapRenderManager singleton; only GetMapManager
 * hands out a different object. Nothing is stored or checked here, so the camera, its placement
 * and any navigation belong to that manager. The two GetPercent methods turn a node or a world
 * position into a viewport fraction, and NavToBigMapPos takes such a fraction as its target.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Script;

namespace Vorn.Core;

// The big map. Its positions are viewport fractions, from the lower left.
public static partial class StaticModuleFunc
{
    /// <summary>
    /// Looked up on each use rather than kept in a field, so no old reference is held here after
    /// CloseMapCam.
    /// </summary>
    static MapRenderManager BigMap => MapRenderManager.Instance;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static MapManager GetMapManager() => MapManager.Instance;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void CreateFullMapCam() => BigMap.CreateFullMapCam();

    /// <summary>
    /// Destroys the manager itself, not just a camera setting.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void CloseMapCam() => BigMap.Destroy();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void InitMapCameraPos() => BigMap.InitMapCameraPos();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetMapCameraPosByNodeID(int nodeId) => BigMap.SetMapCameraPosByNodeID(nodeId);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetBigMapCameraPos(Vector3 pos) => BigMap.SetBigMapCameraPosition(pos);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetBigMapCameraPosOffect(Vector2 offset) => BigMap.SetBigMapCameraPosOffect(offset);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetBigMapCameraRotation(Vector3 euler) => BigMap.SetBigMapCameraRotation(euler);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetBigMapCameraSize(float size) => BigMap.SetBigMapCameraSize(size);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetBigMapCameraFarClipPlane(float distance) => BigMap.SetBigMapCameraFarClipPlane(distance);

    /// <summary>
    /// A result of (0.25, 0.75) means a quarter of the way across and three quarters of the way up.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Vector2 GetPercentInBigMapByNodeID(int nodeId) => BigMap.GetPercentInBigMapByNodeID(nodeId);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Vector2 GetPercentInBigMapByWorldPos(Vector3 pos) => BigMap.GetPercentInBigMapByWorldPos(pos);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void NavToBigMapPos(Vector2 percent, BaseDelegate<bool>? callback) => BigMap.SetNavPercent(percent, callback);
}
