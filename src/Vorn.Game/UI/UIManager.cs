using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>Brings the parts of the interface up, steps them, and takes them down.</summary>
public sealed class UIManager
{
    readonly ElementTemplates templates = new();
    readonly FullScreenUIWatcher fullScreenUIWatcher = new();

    public static UIManager Instance => Shared.Of<UIManager>();

    /// <summary>How far away hidden elements lie, for each level that they hang below their panel.</summary>
    public static Vector2 UI_SHOW_HIDE_DETAL => new(5000); // sic

    public UIPoolManager UIPool { get; set; } = new();

    /// <inheritdoc cref="ElementTemplates.AreThere"/>
    internal bool HasTemplates => templates.AreThere;

    public void Init()
    {
        fullScreenUIWatcher.Init();
        MsgBoxManager.Instance.Init();
        MainIconManager.Instance.Init();
        HUDManager.Instance.Init();
        BlackImgManager.Instance.Init();
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        UICompInstanceManager.Instance.Update();
        MainIconManager.Instance.Update();
        HUDManager.Instance.Update();
    }

    /// <summary>For the way back to the login or to the choice of a role.</summary>
    public void Reset()
    {
        MainIconManager.Instance.Reset();
        UIRedDotManager.Instance.Reset();
        HUDManager.Instance.Reset();
        BlackImgManager.Instance.Reset();
        UICompInstanceManager.Instance.Reset();
    }

    public void Destroy()
    {
        templates.Release();
        MsgBoxManager.Instance.Destroy();
        MainIconManager.Instance.Destroy();
        OutLineManager.Instance.Destory();
        UIRedDotManager.Instance.Destory();
        HUDManager.Instance.Destroy();
        BlackImgManager.Instance.Destroy();
        UICompInstanceManager.Instance.Destroy();
        fullScreenUIWatcher.Destroy();
        Shared.Forget<UIManager>();
    }

    /// <param name="force">Also what has only just been put away.</param>
    public void ClearWhenSwitchingScene(bool force)
    {
        UICompInstanceManager.Instance.ClearWhenSwitchingScene(force);
        UITextureResFactory.Instance.ClearWhenSwitchingScene(force);
    }

    /// <summary>Loads what elements are made from, or what has come since.</summary>
    public void OnHotResUpdateCompleted() => templates.Load();

    public SceneObject? GetElemPrefab(string elemName) => templates.Find(elemName);

    /// <summary>A panel or the chat covers the scene.</summary>
    public bool IsFullScreenUIOpen() => fullScreenUIWatcher.IsFullScreenUIOpen() || fullScreenUIWatcher.IsChatViewOpen();
}
