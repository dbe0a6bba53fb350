using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Base class of all overheads: one panel that follows one actor. <see cref="OverHeadManager"/> pools overheads by kind, so
/// <see cref="SetData"/> must overwrite everything that the previous actor left in the panel.
/// </summary>
/// <remarks>Showing a hidden panel shows all its elements; a subclass then hides those that do not apply.</remarks>
public class HUDUIComp
{
    protected UICompInstance? hudComp;
    protected Actor? actor;
    protected string nickname = NoName;
    protected string? overHeadContent;
    protected TextView? textView;

    const string NoName = "--";

    SceneObject? rootGo;

    private protected HUDUIComp(string panelId) => playerhudID = panelId;

    /// <summary>The name of the panel description.</summary>
    public string playerhudID { get; }

    /// <summary>True from <see cref="Show"/> until the overhead is hidden, recycled or destroyed.</summary>
    public bool isShow { get; private set; }

    /// <summary>A position far outside the screen.</summary>
    private protected static Vector3 outPos => new(5000, 5000, 0);

    /// <summary>May be called from inside <see cref="Show"/>, if the UI pool has a panel.</summary>
    public virtual void UILoaded(string compName, UICompInstance compInstance, int? asElemIndex)
    {
        hudComp = compInstance;
        SetParent(rootGo);
        FindElements(compInstance);
        // The overhead may have gone back to its pool while the panel was loading.
        if (isShow) ShowPanel(compInstance);
    }

    public virtual void Show(Actor actor)
    {
        Attach(actor);
        isShow = true;
        if (hudComp != null) ShowPanel(hudComp);
        else hudComp = UICompInstanceManager.Instance.RequestRes(playerhudID, UILoaded, needSelfCanvas: false);
    }

    /// <summary>Keeps the panel for the next actor.</summary>
    public virtual void Hide()
    {
        isShow = false;
        hudComp?.Hide();
        if (hudComp?.GameObj is not { } node || !node.Exists()) return;
        // Monsters come and go all the time, and moving a panel is cheaper than deactivating it.
        if (actor?.ActData?.ActorType == EActorType.Monster) node.Transform.LocalPosition = outPos;
        else node.Active = false;
    }

    /// <summary>Called when the actor enters or leaves the player's hostile list.</summary>
    public virtual void ResetHeadContent() { }

    /// <summary>Reads the actor's data again.</summary>
    public virtual void ResetShow(Actor actor) => Attach(actor);

    /// <summary>Called every frame while the overhead is shown.</summary>
    public virtual void OnLateProcess() => Follow();

    /// <summary>Returns the panel to the UI pool. The overhead is not used again.</summary>
    public virtual void OnRecycle()
    {
        Release();
        UICompInstanceManager.Instance.Recycle(hudComp);
        hudComp = null;
    }

    /// <summary>Destroys the panel. The overhead is not used again.</summary>
    public virtual void OnDestroy()
    {
        Release();
        UICompInstanceManager.Instance.DestroyUIPanel(hudComp);
        hudComp = null;
    }

    public bool IsPanelShowing() => hudComp is { IsPanelShowing: true };

    /// <param name="rootGo">If null, the panel stays where it is.</param>
    public void SetParent(SceneObject? rootGo)
    {
        this.rootGo = rootGo;
        if (rootGo != null) hudComp?.SetParent(rootGo.Transform);
    }

    /// <summary>Fills the fruit icons from the actor's row of the fruit table.</summary>
    public void SetFruit()
    {
        if (hudComp != null && actor != null) FruitIcons.Show(hudComp, actor.ActData.FruitIndex);
    }

    /// <summary>Moves the overhead to its actor's head without changing its content. Called twice a frame.</summary>
    internal virtual void Follow()
    {
        if (actor != null && hudComp is { IsLoaded: true }) hudComp.SetGOPos(HeadOnScreen(actor));
    }

    /// <summary>Rounds to whole pixels, because text between pixels blurs and flickers as it moves.</summary>
    internal static Vector2 Project(Vector3 worldPos) => Vector2.Round(HUDManager.ChangeWorldPosToScreenPos(worldPos).Xy());

    private protected static Vector2 HeadOnScreen(Actor actor) => Project(actor.HeadPos);

    /// <summary>Called once the panel has loaded, before the first <see cref="SetData"/>.</summary>
    private protected virtual void FindElements(UICompInstance panel) { }

    /// <summary>Fills the loaded panel from the actor's data.</summary>
    private protected virtual void SetData(UICompInstance panel, Actor owner) { }

    /// <summary>Calls <see cref="SetData"/>, unless the panel is still loading or the overhead is idle in its pool.</summary>
    private protected void Refresh()
    {
        if (isShow && actor != null && hudComp is { IsLoaded: true }) SetData(hudComp, actor);
    }

    /// <summary>Called before the panel is recycled or destroyed, to end subscriptions and drop element references.</summary>
    private protected virtual void Release()
    {
        isShow = false;
        textView = null;
    }

    /// <summary>Moves the panel's node off screen.</summary>
    private protected void Park()
    {
        if (hudComp?.GameObj is { } node && node.Exists()) node.Transform.Position = outPos;
    }

    void ShowPanel(UICompInstance panel)
    {
        panel.Show();
        if (!panel.GameObj.Exists()) return;
        panel.GameObj.Transform.LocalPosition = Vector3.Zero;
        panel.GameObj.Active = true;
        Refresh();
    }

    void Attach(Actor owner)
    {
        actor = owner;
        nickname = owner.ActData.NickName ?? NoName;
    }
}
