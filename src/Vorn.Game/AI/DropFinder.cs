using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Searches the dropped items for those that automatic pick-up may take.</summary>
static class DropFinder
{
    static List<Actor> Drops => ActorManager.Instance.GetActorsByType(EActorType.Item);

    public static bool IsEligible(Actor drop) => drop is { IsEntityCreated: true, ActData: OnLineItemData item }
        && item.IsItemCanBePickedByPlayer(isByAI: true) == (int)PickVerdict.Allowed;

    /// <summary>Returns null if there is no drop, eligible or not.</summary>
    public static List<Actor>? All() => Drops.Count == 0 ? null : Drops.FindAll(IsEligible);

    /// <summary>Returns one of the two nearest drops at random, or null.</summary>
    public static Actor? Near(Vector3 position)
    {
        var nearest = NearestBeyond(position, float.NegativeInfinity, out var count);
        if (nearest.Distance > Config.playerAutoFindTargetDis || !PickItemListControl.Instance.checkCanPickItem()) return null;
        if (count == 1) return nearest.Drop;
        var taken = nearest;
        var takesSecond = int.IsEvenInteger(App.Current.Random.Next(1, 1000));
        if (takesSecond && NearestBeyond(position, nearest.Distance, out _) is { Drop: not null } second) taken = second;
        return taken.Distance > ItemStateControl.pickDis ? taken.Drop : null;
    }

    /// <param name="count">The number of eligible drops at any distance.</param>
    static (Actor? Drop, float Distance) NearestBeyond(Vector3 position, float minDistance, out int count)
    {
        (Actor? Drop, float Distance) nearest = (null, float.PositiveInfinity);
        count = 0;
        foreach (var drop in Drops)
        {
            if (!IsEligible(drop)) continue;
            count++;
            var distance = Vector3.Distance(position, drop.Pos);
            if (distance > minDistance && distance < nearest.Distance) nearest = (drop, distance);
        }
        return nearest;
    }
}
