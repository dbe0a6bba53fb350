/*
 * Queues texts from a bus message or a direct call and shows them as tips. Show fills the queue;
 * Update, meant to run every frame, takes at most one due text, creates an entity for it, then
 * ages and places the tips on screen. The bus reaches Show only between Init and OnDestroy. The
 * subclasses share this flow and supply the message, the canvas, the newest tip's slot and the
 * entity type.
 */
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Shows queued tips as a stack with the newest at the bottom. Their panels are pooled by the panel manager.</summary>
public abstract class TipManager
{
    /// <summary>Seconds between two tips.</summary>
    const float deltaTime = 0.3f;

    const int maxCount = 4;

    readonly TextQueue screenToShowText = new(deltaTime);

    // Oldest first.
    readonly List<FloatingTextEntity> entityInSceneList = [];
    readonly BusHandlers busHandlers;
    readonly NoticeCanvas canvas;
    readonly int newestSlot;

    private protected TipManager(ENotificationInfo message, NoticeCanvas canvas, int newestSlot)
    {
        busHandlers = new BusHandlers { Messages = [(message, Show)] };
        this.canvas = canvas;
        this.newestSlot = newestSlot;
    }

    public void Init() => busHandlers.Register();

    public void OnEnter() { }

    public void OnExit()
    {
        while (entityInSceneList.Count > 0) RemoveFromScene(entityInSceneList.Count - 1);
        screenToShowText.Clear();
    }

    /// <summary>
    /// Leaves the bus handler registered, so messages keep queuing tips afterwards.
    /// </summary>
    public void Reset() => OnExit();

    public void OnDestroy()
    {
        OnExit();
        busHandlers.Remove();
    }

    public void Show(int messageId, object? text) => Show(text?.ToString());

    /// <summary>
    /// Unlike the overload for text ids, this queues duplicates, and null as well.
    /// </summary>
    public void Show(string? content) => screenToShowText.Add(content);

    /// <summary>A text that is still pending or on screen is not stacked again; its time on screen starts anew.</summary>
    public void Show(int textId)
    {
        if (TextTable.GetTextByID(textId) is not { Length: > 0 } text || screenToShowText.Contains(text)) return;
        if (entityInSceneList.Find(entity => entity.Content == text) is { } shown) shown.Show(text);
        else Show(text);
    }

    public void Update()
    {
        if (screenToShowText.TryTake(out var text)) ReallyShowText(text);
        // Slots are dealt from the newest tip to the oldest. With newestSlot 1 and three live
        // tips, the newest gets 1 and the oldest 3. A tip that has just ended takes no slot, so
        // older ones close the gap in the same frame.
        var slot = newestSlot;
        for (var i = entityInSceneList.Count - 1; i >= 0; i--)
        {
            if (entityInSceneList[i].Update() >= 1) RemoveFromScene(i);
            else entityInSceneList[i].SetPos(slot++);
        }
    }

    private protected abstract FloatingTextEntity CreateEntity();

    void ReallyShowText(string? text)
    {
        // Makes room before adding: a fifth tip pushes out the oldest, even if its time is not
        // over.
        if (entityInSceneList.Count >= maxCount) RemoveFromScene(0);
        var entity = CreateEntity();
        entity.SetParent(canvas.Root);
        entity.Show(text);
        entityInSceneList.Add(entity);
    }

    void RemoveFromScene(int index)
    {
        entityInSceneList[index].Recycle();
        entityInSceneList.RemoveAt(index);
    }
}

public sealed class WarningTextManager()
    : TipManager(ENotificationInfo.showfloattip, new NoticeCanvas("HUD_WarningTextRoot", sortingOrder: 159), newestSlot: 1)
{
    public static WarningTextManager Instance => Shared.Of<WarningTextManager>();

    private protected override FloatingTextEntity CreateEntity() => new WarningTextEntity();
}

public sealed class AttriShowTextManager()
    : TipManager(ENotificationInfo.showAttrtip, new NoticeCanvas("HUD_AttrShowTextRoot", sortingOrder: 63), newestSlot: 0)
{
    public static AttriShowTextManager Instance => Shared.Of<AttriShowTextManager>();

    private protected override FloatingTextEntity CreateEntity() => new AttrShowTextEntity();
}
