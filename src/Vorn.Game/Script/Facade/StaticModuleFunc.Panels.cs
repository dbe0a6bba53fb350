using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

// Panels and their list data.
public static partial class StaticModuleFunc
{
    /// <summary>Opens a top-level panel, or reuses it if it is already open.</summary>
    /// <param name="callback">Receives the panel's name and instance once loaded; may be called synchronously.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void LoadCompInstance(string pnlCid, BaseDelegate<string, UICompInstance, int?>? callback)
    {
        if (callback != null) UICompInstanceManager.Instance.RequestRes(pnlCid, callback, needSelfCanvas: true);
    }

    /// <summary>Creates a sub-panel, to be nested in another panel.</summary>
    /// <param name="callback">Also receives <paramref name="elemIndex"/>.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void LoadCompInstance(string pnlCid, BaseDelegate<string, UICompInstance, int?>? callback, int elemIndex)
    {
        if (callback != null) UICompInstanceManager.Instance.RequestRes(pnlCid, callback, needSelfCanvas: false, elemIndex);
    }

    /// <summary>Returns the panel to the pool for reuse under the same name.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void RecycleCompInstance(UICompInstance? panel) => UICompInstanceManager.Instance.Recycle(panel);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void DestroyCompInstance(UICompInstance? panel) => UICompInstanceManager.Instance.DestroyUIPanel(panel);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static DDataUpdateReq CreateDDataUpdateReq() => UIManager.Instance.UIPool.GetDDataUpdateReq();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetKeyboardActive(bool active) => KeyboardInput.canInput = active;
}
