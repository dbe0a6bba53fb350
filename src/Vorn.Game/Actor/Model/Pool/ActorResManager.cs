using System.Runtime.CompilerServices;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Pools models by skeleton and shares skins by part names. Models in use are not listed here.</summary>
public sealed class ActorResManager
{
    /// <summary>Seconds that a model or skin must have been idle before an unforced cleanup destroys it.</summary>
    public const float ACTOR_RES_DESTROY_TIME = 30;

    /// <summary>Seconds between two timed cleanups.</summary>
    public const float ACTOR_RES_CLEAN_TIME = 3;

    /// <summary>The timed cleanup leaves this many idle models alone.</summary>
    public const int ACTOR_RES_CLEAN_COUNT = 30;

    readonly List<SkinInActor> allSkinList = [];

    /// <summary>Oldest first.</summary>
    readonly List<ActorRes> recycledActorList = [];

    SceneObject? actorRoot;
    float lastCleanTime;

    public static ActorResManager Instance => Shared.Of<ActorResManager>();

    public Transform ActorRootTrans =>
        (actorRoot.Exists() ? actorRoot : actorRoot = App.Current.World.Create("[ActorRoot]")).Transform;

    static float Now => App.Current.Clock.Time;

    /// <param name="callBack">
    /// Receives the <see cref="ActorRes"/>, or null if an asset failed to load, which is logged. May run inside this call.
    /// </param>
    public void RequestActorRes(string boneName, string[] partNameArray, LoadResFinishDelegate? callBack)
    {
        var index = recycledActorList.FindLastIndex(res => res.SameBone(boneName) && res.RootGO.Exists());
        if (index < 0)
        {
            new ActorRes(this, boneName, partNameArray, callBack).Load();
            return;
        }
        var idle = recycledActorList[index];
        recycledActorList.RemoveAt(index);
        idle.Reuse(partNameArray, callBack);
    }

    /// <inheritdoc cref="ActorRes.ChangeSkin"/>
    public void RequestActorSkinChange(ActorRes res, string[] partNameArray, LoadResFinishDelegate? callBack) =>
        res.ChangeSkin(partNameArray, callBack);

    public void RecycleActorRes(ActorRes res)
    {
        if (res.IsRecycled) return;
        res.Recycle();
        // A model that was in use during a reset has lost its objects.
        if (res.RootGO.Exists()) recycledActorList.Add(res);
        else res.Destroy();
    }

    /// <summary>Finds idle skins too. A skin that failed is skipped, so that its parts are tried again.</summary>
    public SkinInActor? GetSkin(string[]? parts) => allSkinList.Find(skin => skin.IsSame(parts) && !skin.HasFailed);

    public void AddSkin(SkinInActor skin) => allSkinList.Add(skin);

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (Now - lastCleanTime <= ACTOR_RES_CLEAN_TIME || recycledActorList.Count <= ACTOR_RES_CLEAN_COUNT) return;
        lastCleanTime = Now;
        DestroyRecycledActors(force: false, destroyOldestOne: true);
    }

    /// <param name="force">Ignores how long a model or skin has been idle.</param>
    /// <param name="destroyOldestOne">Destroys at most one model and one skin.</param>
    public void DestroyRecycledActors(bool force, bool destroyOldestOne)
    {
        // Models first: destroying one can leave its skin idle.
        Sweep(recycledActorList, static res => res.RecycledTime, static res => res.Destroy());
        Sweep(allSkinList, static skin => skin.IsRecycled ? skin.RecycledTime : null, static skin => skin.Destroy());

        void Sweep<T>(List<T> entries, Func<T, float?> idleSince, Action<T> destroy)
        {
            for (var i = 0; i < entries.Count; i++)
            {
                if (idleSince(entries[i]) is not { } since || (!force && Now - since <= ACTOR_RES_DESTROY_TIME)) continue;
                destroy(entries[i]);
                entries.RemoveAt(i--);
                if (destroyOldestOne) return;
            }
        }
    }

    public void ClearWhenSwitchingScene(bool force) => DestroyRecycledActors(force, destroyOldestOne: false);

    /// <summary>Destroys the idle models and every skin, even those in use.</summary>
    public void ClearAllActors()
    {
        ClearWhenSwitchingScene(force: true);
        foreach (var skin in allSkinList) skin.Destroy();
        allSkinList.Clear();
    }

    /// <summary>Also destroys the objects of the models in use. The pool stays usable.</summary>
    public void Destroy()
    {
        ClearAllActors();
        actorRoot?.DestroyNow();
        actorRoot = null;
    }

    public void Reset() => Destroy();
}
