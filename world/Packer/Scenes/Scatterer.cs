using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>
/// Applies scatter rules. Whatever a rule says, nothing grows inside an obstacle or on a floor, and no solid piece stands in a
/// clearing or hides a figure on a path or in a clearing from the follow camera.
/// </summary>
sealed class Scatterer(Terrain terrain, SceneContents contents)
{
    public const float MaxGap = 6;

    // The follow camera looks along +z and 40 degrees down: a thing hides this much ground for each metre of its height.
    const float HiddenPerMetre = 1.2f;
    const float KneeHeight = 0.6f;

    // A crown is narrower than its bounds, and its rim may overlap a path.
    const float OpaqueFraction = 0.55f;

    readonly CellIndex<Vector2> solids = new();
    int indexed;

    public void Apply(ScatterRule rule)
    {
        var cells = terrain.Extent.Size / rule.Spacing;
        for (var row = 0; row < (int)cells.Y; row++)
        {
            for (var column = 0; column < (int)cells.X; column++)
            {
                var dice = new Dice(rule.Seed, column, row);
                if (dice.Next() > rule.Chance) continue;
                // Every other row is shifted, so that the grid does not show.
                var cell = new Vector2(column + 0.25f + (row % 2 * 0.5f), row + 0.5f) + (dice.InSquare() * rule.Jitter / 2);
                var center = terrain.Extent.Min + (cell * rule.Spacing);
                if (!rule.Allows(center)) continue;
                for (var i = 0; i < rule.Bunch.Count; i++) Place(rule, center + (dice.InSquare() * rule.Bunch.Radius), ref dice);
            }
        }
    }

    void Place(ScatterRule rule, Vector2 point, ref Dice dice)
    {
        var model = rule.Pieces[(int)(dice.Next() * rule.Pieces.Count) % rule.Pieces.Count];
        var (size, yaw) = (float.Lerp(rule.Size.Min, rule.Size.Max, dice.Next()), rule.Turn * ((2 * dice.Next()) - 1));
        if (contents.FloorPlan.IsBlocked(point) || contents.FloorPlan.FloorHeight(point) != null) return;
        if (IsCrowded(point, rule.Gap) || (model.HasSolid && IsInTheWay(point, model.Bounds, size))) return;
        contents.Add(new PlacedObject(model.Name, terrain.Surface(point) + (Vector3.UnitY * rule.Lift), rule.Statement)
        {
            Rotation = Rotation.FromYaw(yaw),
            Scale = new Vector3(size),
            Importance = Importance.Low,
        });
    }

    bool IsCrowded(Vector2 point, float gap)
    {
        for (; indexed < contents.Models.Count; indexed++)
        {
            var position = contents.Models[indexed].Object.Position.OnGround();
            solids.Add(GroundPlane.Around(position, MaxGap), position);
        }
        return gap > 0 && solids.Near(point).Exists(other => Vector2.Distance(point, other) < gap);
    }

    bool IsInTheWay(Vector2 point, (Vector3 Min, Vector3 Max) bounds, float size)
    {
        var radius = (bounds.Max.X - bounds.Min.X) / 2 * size * OpaqueFraction;
        var hidden = Math.Max((bounds.Max.Y * size) + terrain.Height(point) - KneeHeight, 0) * HiddenPerMetre;
        for (var behind = 0f; behind <= hidden; behind += 0.5f)
        {
            var ground = point + new Vector2(0, behind);
            if (Math.Min(terrain.PathDistance(ground), terrain.ClearingDistance(ground)) < radius) return true;
        }
        return false;
    }

    /// <summary>Random numbers that depend only on the rule and the cell, so that a local edit has a local effect.</summary>
    struct Dice(int seed, int column, int row)
    {
        int thrown;

        public float Next() => Noise.Hash(unchecked(seed + column + (++thrown * 7919)), row + (thrown * 104729));

        /// <summary>From -1 to 1 on both axes.</summary>
        public Vector2 InSquare() => new((2 * Next()) - 1, (2 * Next()) - 1);
    }
}
