using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>One story asset: its template, which stays loaded between plays, and the copy that is playing.</summary>
/// <param name="id">The asset's name.</param>
/// <param name="loop">1 stops the story at its end; with any other value it plays until it is stopped.</param>
public sealed class StoryInstance(string id, int loop)
{
    readonly string stroyResID = PathManager.StoryPath(id); // sic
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

    public bool IsThis(string? name) => !string.IsNullOrEmpty(name) && name == id;

    /// <summary>A story that is playing already goes on, and will report the new node.</summary>
    public void StartPlay(int nodeId, int timestamp)
    {
        (this.nodeId, this.timestamp) = (nodeId, timestamp);
        if (IsPlaying) return;
        isWaiting = true;
        if (abGO.Exists())
        {
            OnResLoaded(stroyResID, abGO);
        }
        else if (lease == null)
        {
            lease = new AssetLeases(OnLoadFailed);
            lease.Request<SceneObject>(PrefabLab.Instance, stroyResID, template => OnResLoaded(stroyResID, template));
        }
    }

    public void OnResLoaded(string name, object? obj)
    {
        abGO = obj as SceneObject;
        if (abGO == null) OnLoadFailed();
        else if (isWaiting) Instantiate(abGO);
    }

    public void ReallyStartPlaying() => (IsPlaying, isWaiting) = (true, false);

    public void Update()
    {
        if (IsPlaying && loop == 1 && storyAni is { CurrentState.NormalizedTime: > 1 }) StopPlay();
    }

    /// <summary>Also cancels a play that is waiting for its template.</summary>
    public void StopPlay()
    {
        if (!IsStarted) return;
        RemoveCopy();
        if (nodeId != 0)
        {
            DupDataManager.Instance.SendDupFinishNodeReq(nodeId);
            nodeId = 0;
            NotificationManager.Instance.PostMessage(ENotificationInfo.BossStoryState, default(StoryVO));
        }
        UIRoot.Instance.SetCameraType(UIRoot.ECameraType.Normal, null);
    }

    /// <summary>Ends a play without reporting its node, and releases the template.</summary>
    public void Destroy()
    {
        RemoveCopy();
        ReleaseTemplate();
    }

    void Instantiate(SceneObject template)
    {
        ReallyStartPlaying();
        storyGO = template.Copy();
        storyGO.Name = template.Name;
        var root = storyGO.Transform;
        (root.Position, root.Rotation, root.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        storyAni = storyGO.Get<Animator>();
        storyAni?.Update(timestamp);
    }

    void RemoveCopy()
    {
        var copy = storyGO;
        (storyGO, storyAni, IsPlaying, isWaiting) = (null, null, false, false);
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
        // No actor node will end and show the roles again.
        StoryManager.Instance.ChangeActorShowState(true);
        StopPlay();
        StoryManager.EndWaitForModel();
    }

    void ReleaseTemplate()
    {
        lease?.Release();
        (lease, abGO) = (null, null);
    }
}
