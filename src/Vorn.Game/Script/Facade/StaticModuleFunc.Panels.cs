using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

// Panels, and what fills their lists.
public static partial class StaticModuleFunc
{
    /// <summary>Opens a full panel, or takes over the one that is open.</summary>
    /// <param name="callback">Gets its name and the panel when that is loaded, which may be now.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void LoadCompInstance(string pnlCid, BaseDelegate<string, UICompInstance, int?>? callback)
    {
        if (callback != null) UICompInstanceManager.Instance.RequestRes(pnlCid, callback, needSelfCanvas: true);
    }

    /// <summary>Makes a panel that is a part of another one.</summary>
    /// <param name="callback">Also gets the index back.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void LoadCompInstance(string pnlCid, BaseDelegate<string, UICompInstance, int?>? callback, int elemIndex)
    {
        if (callback != null) UICompInstanceManager.Instance.RequestRes(pnlCid, callback, needSelfCanvas: false, elemIndex);
    }

    /// <summary>Puts it away for the next who wants one of its name.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void RecycleCompInstance(UICompInstance? panel) => UICompInstanceManager.Instance.Recycle(panel);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void DestroyCompInstance(UICompInstance? panel) => UICompInstanceManager.Instance.DestroyUIPanel(panel);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static DDataUpdateReq CreateDDataUpdateReq() => UIManager.Instance.UIPool.GetDDataUpdateReq();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetKeyboardActive(bool active) => KeyboardInput.canInput = active;
}
