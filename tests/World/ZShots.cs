/*
 * Plays a client through scripted scenes and saves numbered screenshots for a person to look at;
 * it asserts nothing about them. The SHOT variable picks the scenes by substring: "valley" and
 * "cave" each run a scene, "skip" and "cut" change the cave run, and "zh" switches the language. W
 * lets time pass and then takes a picture, while StepUntil waits for the server to reach a course
 * phase.
 */
using Vorn.Engine.Platform;
using System.Numerics;
using CusProtobuf;
using Vorn.Client;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Server;
namespace Vorn.World.Tests;
#pragma warning disable
public sealed class ZShots
{
    [Fact]
    public void Shots()
    {
        using var stage = new WorldStage();
        var dir = "/tmp/dungeon-shots"; Directory.CreateDirectory(dir);
        foreach (var f in Directory.GetFiles(dir, "*.png")) File.Delete(f);
        var mode = Environment.GetEnvironmentVariable("SHOT") ?? "";
        var c = stage.Join("Mira", mode.Contains("zh") ? 2 : 1, platform: () => Desktop.Open(new DesktopOptions("Vorn", Directory.CreateTempSubdirectory().FullName) { Size = (720, 1280), LocalServers = true }) with { Device = new FakeDevice(language: mode.Contains("zh") ? DeviceLanguage.ChineseSimplified : DeviceLanguage.English) });
        stage.FrameLength = 1 / 12.0;
        var n = 0;
        // The counter numbers the files in the order taken. The valley scene alone gives 00 to 05,
        // and the closing shot is 06.
        void Shot() => File.WriteAllBytes($"{dir}/{n++:00}.png", c.App.Images.EncodePng(c.App.RenderPipeline.ReadPixels(c.App.RenderPipeline.ScreenTarget)));
        void W(double s) { stage.Wait(s); Shot(); }
        Visit V() => stage.Server.Player("Mira").Visit!;
        // Moves the character on the server to the ground point nearest to x and z, then announces
        // an idle state there, so that clients learn of the jump.
        void Put(float x, float z) { var ch = V().Character; var g = ch.Map.Ground.Nearest(new Vector3(x, 0, z))!.Value; ch.Displace(g); ch.AnnounceMotion(new SetIdleRsp { uid = ch.Uid, pos = g.ToMessage() }); }
        // The finally block takes a last picture and writes the log even if a step throws, which
        // shows where the run stopped.
        try {
        if (mode.Contains("valley")) {
        Put(10, -27); W(1.5); W(.6); Put(-10, -28); W(1.6); Put(3, 13); W(1.5);
        c.Tap("line_button", "line"); W(1); c.Tap("lines_view", "line_2"); W(1);
        }
        if (mode.Contains("cave")) {
        stage.Server.Core.Simulation!.Experience.Give(stage.Server.Player("Mira"), 3000);
        c.ChangeMap(2001);
        W(.5); W(1); W(.8); W(.6); W(.7); W(1.2);
        if (mode.Contains("skip")) c.Tap("story_view", "skip");
        stage.StepUntil(() => V().Course!.Phase.Id == 202); W(.5);
        c.Tap("skill_bar", "auto");
        stage.StepUntil(() => V().Course!.Phase.Id == 203); W(.5); 
        if (mode.Contains("cut")) { c.CutAndReconnect(); }
        W(1.5);
        stage.StepUntil(() => V().Course!.Phase.Id == 204); W(.3); W(.6);
        stage.StepUntil(() => V().Course!.Phase.Id == 205); W(.6);
        stage.StepUntil(() => V().Course!.Phase.Id == 206); W(.5); W(2);
        // Leaves each living monster 50 health, so that the wait for phase 207 doesn't depend on a
        // full-length fight.
        foreach (var m in V().Map.Entities.OfType<Monster>()) if (!m.IsDead) m.Health = 50;
        stage.StepUntil(() => V().Course!.Phase.Id == 207); W(.6); W(2);
        c.Tap("dungeon_result", "stay"); W(2);
        c.Await<WaitForStartRsp>(() => c.Tap("dungeon_card", "leave")); W(1);
        }
        } finally { Shot(); File.WriteAllLines($"{dir}/log", c.Errors.Concat(c.Lines.Where(l => l.Kind == LogKind.Warning).Select(l => l.Text)).Concat(stage.Server.Log)); }
    }
}
