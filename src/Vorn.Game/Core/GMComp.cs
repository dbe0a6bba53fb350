/*
 * Defines a component type whose nested enum numbers the stages by declaration order, from Init =
 * 0 to Max = 10, so inserting one shifts those after it.
 */
using Vorn.Engine;

namespace Vorn.Core;

public sealed class GMComp : Component
{
    public enum EStageType
    {
        Init,
        InitBeforeUpdateRes,
        CheckNetWork,
        StartCheckRes,
        ResUpdateFinish,
        InitAfterUpdateRes,
        ShowLoadingScreen,
        HideLoadingScreen,
        OnOpenLogin,
        LuaStart,
        Max,
    }
}
