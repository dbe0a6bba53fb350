using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>One story asset: its template, which stays loaded between plays, and the copy that is playing.</summary>
/// <param name="id">The asset's name.</param>
/// <param name="loop">The first value of <see cref="StopsAtEnd"/>: 1 for true.</param>
public sealed class StoryInstance(string id, int loop)
{
    readonly string storyResID = PathManager.StoryPath(id);
    int nodeId, timestamp;
    SceneObject? abGO, storyGO;
    Animator? storyAni;

    /// <summary>Null unless the template is loading or loaded.</summary>
    AssetLeases? lease;

    /// <summary>A play starts as soon as the template arrives.</summary>
    bool isWaiting;

    public bool IsPlaying { get; private set; }

    /// <summary>Playing, or about to play once the template has loaded.</summary>
    internal bool IsStarted => IsPlaying || isWaiting;

    /// <summary>Otherwise the story plays until it is stopped.</summary>
    internal bool StopsAtEnd { get; set; } = loop == 1;

    /// <summary>The story needs the players that it replaces to be hidden.</summary>
    internal bool HidesRoles { get; set; }

    /// <summary>The story needs the screen for itself.</summary>
    internal bool TakesInterface { get; set; }

    public bool IsThis(string? name) => !string.IsNullOrEmpty(name) && name == id;

    /// <summary>A story that is playing already goes on, and will report the new node.</summary>
    public void StartPlay(int nodeId, int timestamp)
    {
        this.nodeId = nodeId;
        this.timestamp = timestamp;
        if (IsPlaying) return;
        isWaiting = true;
        if (abGO.Exists())
        {
            OnResLoaded(storyResID, abGO);
        }
        else if (lease == null)
        {
            lease = new AssetLeases(OnLoadFailed);
            lease.Request<SceneObject>(PrefabLab.Instance, storyResID, template => OnResLoaded(storyResID, template));
        }
    }

    public void OnResLoaded(string name, object? obj)
    {
        abGO = obj as SceneObject;
        if (abGO == null) OnLoadFailed();
        else if (isWaiting) Instantiate(abGO);
    }

    public void ReallyStartPlaying()
    {
        IsPlaying = true;
        isWaiting = false;
    }

    public void Update()
    {
        if (IsPlaying && StopsAtEnd && storyAni is { CurrentState.NormalizedTime: > 1 }) StopPlay();
    }

    /// <summary>Also cancels a play that is waiting for its template.</summary>
    public void StopPlay() => End(reportsNode: true);

    /// <summary>Ends a play without reporting its node, and releases the template.</summary>
    public void Destroy()
    {
        Abandon();
        ReleaseTemplate();
    }

    /// <summary>Ends a play whose map has ended. The server would take a report for a node of the next map.</summary>
    internal void Abandon() => End(reportsNode: false);

    /// <summary>Whether the node belongs to the copy that is playing.</summary>
    internal bool Contains(Transform node)
    {
        for (var ancestor = node; ancestor != null; ancestor = ancestor.Parent)
        {
            if (ancestor.Object == storyGO) return true;
        }
        return false;
    }

    void Instantiate(SceneObject template)
    {
        ReallyStartPlaying();
        storyGO = template.Copy();
        storyGO.Name = template.Name;
        var root = storyGO.Transform;
        root.Position = Vector3.Zero;
        root.Rotation = Quaternion.Identity;
        root.LocalScale = Vector3.One;
        storyAni = storyGO.Get<Animator>();
        storyAni?.Update(timestamp);
    }

    void End(bool reportsNode)
    {
        if (!IsStarted) return;
        var node = nodeId;
        nodeId = 0;
        HidesRoles = false;
        TakesInterface = false;
        RemoveCopy();
        StoryManager.Instance.OnStoryEnded();
        if (node == 0) return;
        if (reportsNode) DupDataManager.Instance.SendDupFinishNodeReq(node);
        // Last, because a listener may start the next story.
        NotificationManager.Instance.PostMessage(ENotificationInfo.BossStoryState, default(StoryVO));
    }

    void RemoveCopy()
    {
        var copy = storyGO;
        storyGO = null;
        storyAni = null;
        IsPlaying = false;
        isWaiting = false;
        if (!copy.Exists()) return;
        // Ends the nodes' work at once. At the end of the frame they would take the camera from a story started meanwhile.
        copy.Active = false;
        copy.Destroy();
    }

    /// <summary>The story counts as stopped, so that the map goes on. The next start loads it again.</summary>
    void OnLoadFailed()
    {
        ReleaseTemplate();
        if (!isWaiting) return;
        StopPlay();
        StoryManager.EndWaitForModel();
    }

    void ReleaseTemplate()
    {
        lease?.Release();
        lease = null;
        abGO = null;
    }
}
