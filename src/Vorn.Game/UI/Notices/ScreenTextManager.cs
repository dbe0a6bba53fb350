/*
 * Turns experience messages into lines on screen that start one at a time. Show, called directly
 * or by the bus once Init has registered it, only queues the text. Update, meant to run every
 * frame, takes a due text, gives it to a pooled or new entity and advances the lines in the scene.
 * An entity whose own Update reaches 1 is hidden and goes back to the pool for a later line.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

public enum EScreenTextType
{
    EExp,
    max,
}

/// <summary>Shows experience gains, one line per second.</summary>
public sealed class ScreenTextManager
{
    /// <summary>Seconds between two lines. With the lines' short life, this also bounds the pool.</summary>
    const float DELTA_TIME = 1;

    readonly TextQueue pending = new(DELTA_TIME);
    readonly List<ScreenTextEntity> entityInSceneList = [];
    readonly Queue<ScreenTextEntity> entityPool = new();
    readonly BusHandlers busHandlers;
    SceneObject? root;

    public ScreenTextManager() => busHandlers = new BusHandlers { Messages = [(ENotificationInfo.ShowScreenText, Show)] };

    public static ScreenTextManager Instance => Shared.Of<ScreenTextManager>();

    SceneObject Root => root.Exists() ? root : root = HUDManager.Instance.CreateLayer("ScreenNumRoot");

    public void Init() => busHandlers.Register();

    public void OnEnter() { }

    public void OnExit()
    {
        while (entityInSceneList.Count > 0) RemoveFromScene(0);
        ClearScreenText();
    }

    public void Reset()
    {
        // Moves the shown lines into the pool first, so that the loop below destroys them too.
        OnExit();
        while (entityPool.TryDequeue(out var entity)) entity.Destroy();
    }

    public void OnDestroy()
    {
        Reset();
        busHandlers.Remove();
    }

    public void Show(int messageId, object? text) => Show(EScreenTextType.EExp, text?.ToString());

    public void Show(EScreenTextType eScreenTextType, string? content)
    {
        if (eScreenTextType == EScreenTextType.EExp) pending.Add(content);
    }

    /// <summary>Drops the pending lines. Lines that are already shown finish.</summary>
    public void ClearScreenText() => pending.Clear();

    public void Update()
    {
        if (pending.TryTake(out var text)) ReallyShowText(text);
        // Backwards, so that removing line i does not shift the lines still to be visited.
        for (var i = entityInSceneList.Count - 1; i >= 0; i--)
        {
            if (entityInSceneList[i].Update() >= 1) RemoveFromScene(i);
        }
    }

    void ReallyShowText(string? text)
    {
        if (!entityPool.TryDequeue(out var entity)) entity = new ScreenTextEntity();
        // Repeated on every show, because a pooled entity may have been parented to a root that
        // has since been replaced.
        entity.SetParent(Root);
        entity.Show(text);
        entityInSceneList.Add(entity);
    }

    void RemoveFromScene(int index)
    {
        entityInSceneList[index].Hide();
        entityPool.Enqueue(entityInSceneList[index]);
        entityInSceneList.RemoveAt(index);
    }
}
