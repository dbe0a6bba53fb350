/*
 * Checks the big map's travel, panning and hidden points, and the small map's camera. OpenBigMap
 * brings up the chart, and MapRenderManager then converts between world places and fractions of
 * it, which the tests turn into taps or compare. The drawing test gives the client a recording
 * device, so that it can examine what is drawn on the map layer and by which camera.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>The small and the big map, with the sample world's panels.</summary>
public sealed class MapViewTests
{
    const int Waterfall = 5;

    static MapRenderManager Map => MapRenderManager.Instance;

    [Fact]
    public void Tap_on_the_big_map_travels_there_and_the_small_map_follows_afterwards()
    {
        using var stage = new WorldStage(static settings => settings with { CreaturesWander = false });
        var graphics = new RecordingDevice();
        var client = stage.Join("Mira", platform: () => new AppSetup { Graphics = graphics });
        OpenBigMap(stage, client);
        // Taken before the tap as a baseline, so that the difference below counts just what the
        // journey adds to the chart.
        var markers = MapDraws().Count();

        var area = Panels.Bounds("big_map", "chart");
        // The node's place as a fraction of the chart becomes a point on the screen, so the tap
        // lands where the player would see the waterfall.
        var spot = area.At(Map.GetPercentInBigMapByNodeID(Waterfall));
        client.Tap(spot.X, spot.Y);
        stage.Wait(0.5);
        Assert.InRange(MapDraws().Count() - markers, 20, 100);
        client.StepUntil(static () => Map.GetCurrentActiveCam()?.Object.Name == "smallmapCam");

        stage.Wait(0.5);
        var position = ActorManager.Instance.Player!.Pos;
        Assert.InRange(Vector3.Distance(DupDataManager.Instance.GetPosByID(Waterfall), position), 0, 1);
        // With the big map closed, a single camera may draw the map layer. It must follow the
        // player and draw into the small map's texture.
        var camera = Assert.Single(MapDraws().Select(static draw => draw.Camera).Distinct())!;
        Assert.Equal(0, (camera.Transform.Position - position).Horizontal().Length(), 0.3f);
        Assert.Same(Map.MapRenderTexture, camera.Target);
        // The ground must not be culled with the world origin out of view. Markers have four vertices.
        Assert.InRange(position.Horizontal().Length(), 2 * camera.HalfHeight, float.MaxValue);
        Assert.Contains(MapDraws(), static draw => draw.Mesh!.Vertices.Length > 4);
        Assert.Empty(client.Errors);

        // The query runs anew at each call, so it sees the draws recorded by then.
        IEnumerable<RecordedDraw> MapDraws() => graphics.Draws.Where(static draw => draw.Layer == Layers.Map);
    }

    [Fact]
    public void Big_map_pans_within_its_bounds_and_hides_points_near_its_edge()
    {
        using var stage = new WorldStage();
        OpenBigMap(stage, stage.Join("Mira"));
        var (camera, start) = (Map.GetCurrentActiveCam()!, Map.GetBigMapCameraPosition());

        // Zero is the answer for a point that is not to be shown. The margin differs by direction:
        // 0.95 is too near the edge across, but still valid upwards.
        Assert.Equal(Vector2.Zero, PercentOf(0.95f, 0.5f));
        Assert.Equal(0.95f, PercentOf(0.5f, 0.95f).Y, 0.001f);
        Assert.Equal(Vector2.Zero, Map.GetPercentInBigMapByWorldPos(Vector3.Zero));

        // The camera moves against the offset, as when a sheet is dragged: 10 to the right shifts
        // it 2.86 to the left.
        Map.SetBigMapCameraPosOffect(new Vector2(10, 0));
        Assert.Equal(start.X - 2.86f, Map.GetBigMapCameraPosition().X, 0.01f);
        // Far too large on purpose. The camera stops at the least X and the greatest Z of the
        // map's bounds and keeps its height.
        Map.SetBigMapCameraPosOffect(new Vector2(1000, -1000));
        var bounds = DupDataManager.Instance.copyVOData!.mapSizeVOArray![0];
        Assert.Equal(new Vector3(bounds.minVector.X, start.Y, bounds.maxVector.Z), Map.GetBigMapCameraPosition());

        Vector2 PercentOf(float x, float y) => Map.GetPercentInBigMapByWorldPos(camera.ViewportToWorld(new Vector3(x, y, 1)));
    }

    static void OpenBigMap(WorldStage stage, GameClient client)
    {
        client.WaitForPanel("small_map");
        client.Tap("small_map", "open");
        client.WaitForPanel("big_map");
        stage.Wait(0.5);
    }
}
