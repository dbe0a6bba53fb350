/*
 * Queues damage requests and shows them with reusable number elements. ShowFlyNum only queues;
 * Update first advances what is on screen and then turns the queue into elements, so a new number
 * is first advanced in the following update. A finished element moves from its shown list to the
 * pool, and returns when a request of its kind needs it. Requests are accepted only between
 * OnEnter and OnExit.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Turns damage into numbers that fly out of actors. Damage dealt shows immediately; damage received plays one number at a time.
/// </summary>
public sealed class FlynumManager
{
    public const int COMP_MAX_COUNT_PER_TYPE = 5;

    // Every element is in exactly one of these three lists, oldest first. Of the received numbers, only the first plays.
    readonly List<FlyNumComp> compInSceneList = new(8), receiveDamageInSceneList = new(8), compInPoolList = new(8);
    readonly List<FlyNumRequest> reqList = new(8);
    SceneObject? flyNumRoot;
    bool isRunning;

    public static FlynumManager Instance => Shared.Of<FlynumManager>();

    public SceneObject FlyNumRoot =>
        flyNumRoot.Exists() ? flyNumRoot : flyNumRoot = HUDManager.Instance.CreateLayer("FlyNumRoot");

    public static FlyNumComp? CreateNewGO(EFlyNumType type) => type switch
    {
        EFlyNumType.DamageCast => new CastDamageFlyNumComp(),
        EFlyNumType.DamageReceive => new ReceiveDamageFlyNumComp(),
        EFlyNumType.DamageFollowerCast => new CastFollowerDamageFlyNumComp(),
        _ => null,
    };

    public void Init() => isRunning = false;

    public void OnEnter() => isRunning = true;

    /// <summary>
    /// Keeps the elements in the pool for the next OnEnter, whereas OnDestroy destroys them.
    /// Requests still queued are dropped.
    /// </summary>
    public void OnExit()
    {
        isRunning = false;
        while (compInSceneList.Count > 0) Retire(compInSceneList, 0);
        while (receiveDamageInSceneList.Count > 0) Retire(receiveDamageInSceneList, 0);
        reqList.Clear();
    }

    public void Reset()
    {
        isRunning = false;
        OnDestroy();
    }

    public void OnDestroy()
    {
        foreach (var list in (ReadOnlySpan<List<FlyNumComp>>)[compInSceneList, receiveDamageInSceneList, compInPoolList])
        {
            list.ForEach(static comp => comp.OnDestroy());
            list.Clear();
        }
        reqList.Clear();
    }

    public void ChangeLanaguge() => FlyNumComp.SetDamageTypeArray(); // sic

    /// <summary>Queues a number for the next update. Ignored outside a map and under a full-screen panel.</summary>
    public void ShowFlyNum(FlyNumRequest request)
    {
        if (isRunning) reqList.Add(request);
    }

    public void Update()
    {
        // Runs backwards because Advance may remove the element at i, which shifts only those
        // already visited.
        for (var i = compInSceneList.Count - 1; i >= 0; i--) Advance(compInSceneList, i);
        if (receiveDamageInSceneList.Count > 0) Advance(receiveDamageInSceneList, 0);
        foreach (var request in reqList) RealCreateGO(request);
        reqList.Clear();
    }

    void Advance(List<FlyNumComp> shown, int index)
    {
        var comp = shown[index];
        // An element that passes neither of the first two tests stays untouched in this update. A
        // received number whose actor has died returns false on its first turn, so it is retired
        // without being shown.
        if ((comp.IsInited() || comp.TimeLastEnough()) && !comp.OnLateProcess()) Retire(shown, index);
    }

    void Retire(List<FlyNumComp> shown, int index)
    {
        shown[index].Hide();
        compInPoolList.Add(shown[index]);
        shown.RemoveAt(index);
    }

    void RealCreateGO(FlyNumRequest request)
    {
        var (actor, kind, damageType, num, dir) = request;
        if (actor?.IsOverHeadInsideScreen(1) != true) return;
        var shown = kind == EFlyNumType.DamageReceive ? receiveDamageInSceneList : compInSceneList;
        // This order bounds the elements: an idle one is reused first, at the cap a shown one is
        // taken over, and only below the cap is one created. A kind without an element, such as
        // Max, ends as null and is dropped.
        if ((TakeIdle(kind) ?? TakeAtCap(shown, kind) ?? CreateNewGO(kind)) is not { } comp) return;
        shown.Add(comp);
        if (comp is ReceiveDamageFlyNumComp received) received.SetShowData(actor, num, damageType, dir);
        else comp.Show(actor, num, damageType, dir);
    }

    FlyNumComp? TakeIdle(EFlyNumType kind)
    {
        for (var i = compInPoolList.Count - 1; i >= 0; i--)
        {
            if (compInPoolList[i].flyNumType == kind) return Take(compInPoolList, i);
        }
        return null;
    }

    /// <summary>Takes the oldest cast number or the last waiting received number; null while the kind is below its cap.</summary>
    static FlyNumComp? TakeAtCap(List<FlyNumComp> shown, EFlyNumType kind)
    {
        var (count, oldest) = (0, 0);
        for (var i = shown.Count - 1; i >= 0; i--)
        {
            if (shown[i].flyNumType == kind)
            {
                count++;
                oldest = i;
            }
        }
        if (count < COMP_MAX_COUNT_PER_TYPE) return null;
        // The first received number is playing, so the last gives way: of five, index 4 gets the
        // new hit and 1 to 3 keep their turn. The cast kinds share a list, and the backward scan
        // ends on the lowest index of this kind: five at 1, 2, 4, 5 and 6 give 1.
        return Take(shown, kind == EFlyNumType.DamageReceive ? shown.Count - 1 : oldest);
    }

    static FlyNumComp Take(List<FlyNumComp> list, int index)
    {
        var comp = list[index];
        list.RemoveAt(index);
        return comp;
    }
}
