/*
 * Makes a Graphic transparent by swapping its colour for kLockColor, and puts the saved colour
 * back on Unlock. While locked, KeepHidden runs on VerticesChanged, saves a newly set colour for
 * later and hides the graphic again. The static overloads add the component if the target lacks
 * it, even for Unlock. Locks don't nest: one Unlock ends them however often Lock was called.
 */
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Hides a graphic while its content loads. A colour set while locked is applied on unlock.</summary>
public sealed class UIGraphicLoadLock : Component
{
    Graphic? m_Graphic;
    Color m_CacheColor;

    /// <summary>
    /// Alpha 0 hides the graphic. The 0.01 parts keep it distinct from (0, 0, 0, 0), which
    /// KeepHidden thus still saves as a new colour.
    /// </summary>
    public static Color kLockColor => new(0.01f, 0.01f, 0.01f, 0);

    public bool locking { get; set; }

    Graphic? Graphic
    {
        get
        {
            if (m_Graphic.Exists()) return m_Graphic;
            m_Graphic = Object.Get<Graphic>();
            if (m_Graphic != null) m_CacheColor = m_Graphic.Color;
            return m_Graphic;
        }
    }

    public static UIGraphicLoadLock? Get(SceneObject? target) => target?.GetOrAdd<UIGraphicLoadLock>();

    public static UIGraphicLoadLock? Get(Component? target) => Get(target?.Object);

    public static UIGraphicLoadLock? Lock(SceneObject? target)
    {
        var found = Get(target);
        found?.Lock();
        return found;
    }

    public static UIGraphicLoadLock? Lock(Component? target) => Lock(target?.Object);

    public static UIGraphicLoadLock? Unlock(SceneObject? target)
    {
        var found = Get(target);
        found?.Unlock();
        return found;
    }

    public static UIGraphicLoadLock? Unlock(Component? target) => Unlock(target?.Object);

    public void Lock()
    {
        if (locking || Graphic is not { } graphic) return;
        locking = true;
        m_CacheColor = graphic.Color;
        graphic.Color = kLockColor;
        graphic.VerticesChanged += KeepHidden;
    }

    public void Unlock()
    {
        if (!locking || Graphic is not { } graphic) return;
        // Unsubscribes first, or a VerticesChanged raised by restoring the colour would make
        // KeepHidden hide the graphic again.
        graphic.VerticesChanged -= KeepHidden;
        graphic.Color = m_CacheColor;
        locking = false;
    }

    protected override void OnDestroyed() => Unlock();

    void KeepHidden()
    {
        // Keeps the lock colour from being saved as the real one, and ends the recursion if
        // setting it below raises the event again.
        if (m_Graphic!.Color == kLockColor) return;
        m_CacheColor = m_Graphic.Color;
        m_Graphic.Color = kLockColor;
    }
}
