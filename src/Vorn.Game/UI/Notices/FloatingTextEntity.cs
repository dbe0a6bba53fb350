using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>One line of floating text and its panel. The line fades out over the last fifth of its life.</summary>
public abstract class FloatingTextEntity
{
    const float FadeStart = 0.8f;

    /// <summary>Reference pixels between stacked lines.</summary>
    const float SlotHeight = 50;

    readonly string panelId, textId;
    readonly float lastTime;
    readonly Vector2 startPos;
    readonly Color color;
    UICompInstance? screenTextCompInstance;
    Transform? parent;
    TextView? textView;
    ImageView? bgView;
    float passTime;
    bool isShown;

    /// <param name="lastTime">The line's life in seconds.</param>
    /// <param name="startPos">In screen pixels.</param>
    private protected FloatingTextEntity(string panelId, string textId, float lastTime, Vector2 startPos, Color color)
    {
        this.panelId = panelId;
        this.textId = textId;
        this.lastTime = lastTime;
        this.startPos = startPos;
        this.color = color;
    }

    internal string? Content { get; private set; }

    private protected static Vector2 ScreenSize => new(App.Current.Screen.Width, App.Current.Screen.Height);

    /// <summary>True once the panel has loaded, if there is nothing to draw.</summary>
    private protected bool IsEmpty =>
        screenTextCompInstance is not { IsLoading: true } && (textView == null || string.IsNullOrEmpty(Content));

    /// <summary>Call before the first <see cref="Show"/>.</summary>
    public void SetParent(SceneObject root) => parent = root.Transform;

    public void Show(string? content)
    {
        passTime = 0;
        Content = content;
        isShown = true;
        if (screenTextCompInstance != null) Present();
        else screenTextCompInstance = UICompInstanceManager.Instance.RequestRes(panelId, UILoaded, needSelfCanvas: false);
    }

    /// <summary>Returns the fraction of the life that had passed before this frame; 0 while the panel is loading.</summary>
    public virtual float Update()
    {
        if (screenTextCompInstance is { IsLoading: true }) return 0;
        var progress = passTime / lastTime;
        var alpha = Math.Clamp((1 - progress) / (1 - FadeStart), 0, 1);
        textView?.SetColor(color.WithAlpha(alpha), isTemp: false);
        bgView?.SetColor(Color.White.WithAlpha(alpha), isTemp: false);
        passTime += App.Current.Clock.Delta;
        return progress;
    }

    /// <summary>Moves the line to a slot of the stack above its start point.</summary>
    public void SetPos(int slot) => Raise(SlotHeight * UIRoot.ScaleFactorBaseOn720 * slot);

    public void Hide()
    {
        isShown = false;
        screenTextCompInstance?.Hide();
    }

    /// <summary>Returns the panel to the panel pool.</summary>
    public void Recycle()
    {
        Hide();
        UICompInstanceManager.Instance.Recycle(screenTextCompInstance);
        screenTextCompInstance = null;
        textView = null;
        bgView = null;
    }

    public void Destroy()
    {
        UICompInstanceManager.Instance.DestroyUIPanel(screenTextCompInstance);
        screenTextCompInstance = null;
        textView = null;
        bgView = null;
    }

    /// <param name="height">Screen pixels above the start point.</param>
    private protected void Raise(float height)
    {
        var position = new Vector3(startPos.X, startPos.Y + height, 0);
        textView?.SetPosition(position, adaptResolution: false, directly: true);
        bgView?.SetPosition(position, adaptResolution: false, directly: true);
    }

    void UILoaded(string compName, UICompInstance panel, int? asElemIndex)
    {
        screenTextCompInstance = panel;
        textView = panel.GetTextViewByID(textId);
        bgView = panel.GetImageViewByID("bg");
        if (parent != null) panel.SetParent(parent);
        if (isShown) Present();
    }

    void Present()
    {
        if (textView == null || Content.AsSpan().Trim(' ').IsEmpty) return;
        screenTextCompInstance!.Show();
        textView.SetText(Content);
        Raise(0);
    }
}

/// <summary>An experience gain, which rises from the lower left.</summary>
public sealed class ScreenTextEntity()
    : FloatingTextEntity("exptext", "showexptext", 3, ScreenSize * new Vector2(0.06f, 0.2f), new Color(0.2588f, 0.8901f, 0.3765f))
{
    /// <summary>As a fraction of the screen height.</summary>
    const float RiseHeight = 0.2f;

    public override float Update()
    {
        if (IsEmpty) return 1;
        var progress = base.Update();
        Raise(RiseHeight * ScreenSize.Y * progress);
        return progress;
    }
}

/// <summary>A warning in the middle of the screen.</summary>
public sealed class WarningTextEntity() : FloatingTextEntity("msgfloattip", "text", 2, ScreenSize / 2, Color.White);

/// <summary>An attribute change, right of the middle of the screen.</summary>
public sealed class AttrShowTextEntity() : FloatingTextEntity(
    "attr_show_text", "text", 2, (ScreenSize * new Vector2(0.606f, 0.4f)) + new Vector2(0, 120 * UIRoot.ScaleFactorBaseOn720),
    new Color(0, 1, 0));
