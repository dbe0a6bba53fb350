/*
 * Steps the stage clock and then calls Update by hand, to check a pop's size on the way, its end
 * and its reset.
 */
using System.Numerics;
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class ScaleDealerTests
{
    [Fact]
    public void A_pop_grows_and_ends_at_the_base_scale_which_a_reset_forgets()
    {
        using var stage = new GameStage();
        var icon = stage.App.World.Create("icon");
        icon.Transform.LocalScale = new Vector3(2);
        var dealer = new ScaleDealer(icon);
        stage.Step(frames: 2);

        Assert.Equal(new Vector3(2), ScaleAfter(0.01));
        dealer.StartScale();
        Assert.Equal(0, Vector3.Distance(new Vector3(1.775f, 1.775f, 1), ScaleAfter(0.05)), 0.001f);
        // The steps add up: 0.05 + 0.06 = 0.11 s after the start the pop is over.
        Assert.Equal((new Vector3(2), false), (ScaleAfter(0.06), dealer.IsRunning));

        dealer.StartScale();
        ScaleAfter(0.05);
        dealer.Reset();
        Assert.Equal(new Vector3(2), icon.Transform.LocalScale);
        // The reset dropped the base scale of 2, so this pop ends at 1.
        dealer.StartScale();
        Assert.Equal(Vector3.One, ScaleAfter(0.2));

        Vector3 ScaleAfter(double seconds)
        {
            stage.Step(seconds);
            dealer.Update();
            return icon.Transform.LocalScale;
        }
    }
}
