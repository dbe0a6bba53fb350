using Vorn.Script;

namespace Vorn.Core;

/// <summary>Registers the StaticModuleFunc functions that are not implemented yet. Calling one raises a Lua error.</summary>
static class FacadeStubs
{
    const string Names = """
        CloseMapCam CreateFullMapCam GetMapManager
        GetPercentInBigMapByNodeID GetPercentInBigMapByWorldPos
        InitMapCameraPos NavToBigMapPos
        SetBigMapCameraFarClipPlane SetBigMapCameraPos SetBigMapCameraPosOffect SetBigMapCameraRotation
        SetBigMapCameraSize SetMapCameraPosByNodeID
        """;

    public static void AddTo(ScriptRuntime runtime) => runtime.Run(
        $$"""
        for name in ([[{{Names}}]]):gmatch("%a%w*") do
          rawset(StaticModuleFunc, name, function() error(name .. " is not built yet", 2) end)
        end
        """,
        "facade");
}
