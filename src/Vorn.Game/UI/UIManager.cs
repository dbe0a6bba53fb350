using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>Initializes, updates and shuts down the UI subsystems.</summary>
public sealed class UIManager
{
    readonly ElementTemplates templates = new();
    readonly FullScreenUIWatcher fullScreenUIWatcher = new();

    public static UIManager Instance => Shared.Of<UIManager>();

    /// <summary>Off-screen offset of a hidden element, per level of nesting in its panel.</summary>
    public static Vector2 UI_SHOW_HIDE_DETAL => new(5000); // sic

    public UIPoolManager UIPool { get; set; } = new();

    /// <inheritdoc cref="ElementTemplates.IsLoaded"/>
    internal bool HasTemplates => templates.IsLoaded;

    /// <summary>False until the templates have finished loading and at least one exists.</summary>
    internal bool CanShowPanels => templates.IsLoaded && !templates.IsEmpty;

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

    /// <summary>Called when returning to the login or character selection screen.</summary>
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

    /// <param name="force">Also destroys pooled entries whose keep-alive time has not run out.</param>
    public void ClearWhenSwitchingScene(bool force)
    {
        UICompInstanceManager.Instance.ClearWhenSwitchingScene(force);
        UITextureResFactory.Instance.ClearWhenSwitchingScene(force);
    }

    /// <summary>Loads the element templates, including any added by the content update.</summary>
    public void OnHotResUpdateCompleted() => templates.Load();

    public SceneObject? GetElemPrefab(string elemName) => templates.Find(elemName);

    /// <summary>True if a full-screen panel or the chat covers the scene.</summary>
    public bool IsFullScreenUIOpen() => fullScreenUIWatcher.IsFullScreenUIOpen() || fullScreenUIWatcher.IsChatViewOpen();
}
