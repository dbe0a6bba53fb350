/*
 * Compares the client's and the server's hit areas on 20,000 random cases per shape. Each case
 * builds both areas from the same caster, facing, range, width and offset, and asks both about the
 * same target. Cases too close to an edge are skipped, and a final count makes sure that hits and
 * misses both occur often.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;

namespace Vorn.World.Tests;

public sealed class HitAreaTests
{
    /// <summary>
    /// The game shows hits before the server has decided them, and the two share no code. Points on the very edge of an area may
    /// differ by rounding.
    /// </summary>
    [Theory]
    [InlineData(ESkillRangeType.Circle)]
    [InlineData(ESkillRangeType.Fan)]
    [InlineData(ESkillRangeType.Square)]
    public void Game_and_server_agree_on_who_is_hit(ESkillRangeType shape)
    {
        var random = new Random(1);
        var hits = 0;
        for (var i = 0; i < 20_000; i++)
        {
            // A fan's width is an angle, from 10 to 359 degrees; the other shapes get a width from
            // 1 to 5.
            var width = shape == ESkillRangeType.Fan ? random.Next(10, 360) : random.Next(1, 6);
            Vector3 caster = Point(), facing = Point().Normalized(), offset = i % 2 == 0 ? default : Point() / 4;
            // Every tenth case is also an even one, whose offset is zero, so the target stands
            // exactly on the caster.
            var target = i % 10 == 0 ? caster + offset : Point();
            var (near, far, radius) = (random.Next(-3, 3), random.Next(3, 12), random.NextSingle());

            var shown = Touches(radius);
            if (shown) hits++;
            // If a millimetre more or less of target radius changes the answer, the target is on
            // the edge, where rounding may decide.
            if (Touches(radius - 0.001f) != Touches(radius + 0.001f)) continue;
            var decided = new Server.HitArea((HitShape)shape, near, far, width, offset)
                .Contains(caster, facing, target, radius);
            Assert.True(shown == decided, $"caster {caster}, facing {facing}, target {target}, offset {offset}, {near} to {far}");

            bool Touches(float size)
            {
                var row = new SkillEffectEContCS
                {
                    catchType = (uint)shape,
                    minDis = near,
                    maxDis = far,
                    width = width,
                    offset = $"[{offset.X},0,{offset.Z}]",
                };
                return new Core.HitArea(new SkillEffectEContAfterOp(row), caster, facing).Touches(target, size);
            }
        }
        // Without this, two areas that never hit, or hit everything, would pass.
        Assert.InRange(hits, 1000, 19_000);

        Vector3 Point() => new((random.NextSingle() * 16) - 8, 0, (random.NextSingle() * 16) - 8);
    }
}
