using CusProtobuf;
using Vorn.Core;
using Vorn.Scene;

namespace Vorn.Game.Tests;

public sealed class WeatherTests : IDisposable
{
    readonly SceneStage stage = new();

    public WeatherTests()
    {
        stage.Content.InstallEffect("fx_rain");
        stage.LoadTables(SceneFxTable.LoadData, new SceneFxECont_Assemble
        {
            sceneFxEContList = { new() { id = 1, name = "fx_rain" }, new() { id = 2, name = "none" } },
        });
        SceneInfoManager.Instance.InitSceneInfo(new SceneInfo());
    }

    static WeatherManger Weather => WeatherManger.Instance;

    float Flash => stage.Globals.GetFloat("_LightningRate");

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData("1", true, 1.44f)]
    [InlineData("2", false, 0.96f)]
    [InlineData("3", false, 0)]
    [InlineData("x,0,99", false, 0)]
    [InlineData("", false, 0)]
    public void Weather_follows_the_player_and_flashes_until_the_map_is_left(string ids, bool rains, float flash)
    {
        var player = stage.AddPlayer(x: 7);
        Enter(ids);
        Run(313);
        Assert.Equal((rains, flash), (RainsOn(player), MathF.Round(Flash, 2)));

        Weather.OnLeaveDup();
        stage.Game.Step();
        Run(1);
        Assert.Equal((false, 0), (RainsOn(player), Flash));
    }

    [Fact]
    public void Weather_is_drawn_again_after_the_maps_interval()
    {
        var player = stage.AddPlayer(x: 7);
        Enter("1", minutes: 2);
        Weather.ClearFx();
        stage.Game.Step(0.25, frames: 479);
        Run(1);
        Assert.False(RainsOn(player));
        stage.Game.Step(0.25, frames: 2);
        Run(1);
        Assert.True(RainsOn(player));
    }

    [Fact]
    public void Ending_storm_finishes_its_flashes()
    {
        SceneInfoManager.Instance.SetWeatherStatus(SceneWeatherStatus.on, 1);
        Run(330);
        SceneInfoManager.Instance.SetWeatherStatus(SceneWeatherStatus.waitOff, 1);
        Run(88);
        Assert.Equal(0.988f, Flash, 0.001f);
        Run(460);
        Assert.Equal(0, Flash);
    }

    static void Run(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            Weather.Update();
            SceneInfoManager.Instance.Update();
        }
    }

    void Enter(string ids, uint minutes = 0)
    {
        stage.SetMap(
            row =>
            {
                row.weather = ids;
                row.weatherCd = minutes;
            },
            new() { id = 1, fx = 1, effects = 5, adjustmentEffects = 150 },
            new() { id = 2, fx = 2, effects = 1, adjustmentEffects = 100 },
            new() { id = 3, fx = 99, effects = 1, adjustmentEffects = 100 });
        Weather.OnEnterDup();
    }

    bool RainsOn(Actor player) => stage.Game.App.World.Find(EffectManager.EFFECT_ROOT_NAME)?.Transform.Children
        .Any(node => node.Object.Active && (node.Position - player.Pos).Length() < 0.01f) ?? false;
}
