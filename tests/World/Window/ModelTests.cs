/*
 * Builds two rows of armed figures one after the other and checks that weapons sit at the hand
 * bones and that pooled resources are reused in a clean state. Show creates a row, waits for its
 * weapons and compares their positions with the hands. Between the rows the test alters the first
 * figures and destroys them, so the second row has to be built from what they gave back.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.World.Tests;

/// <summary>The sample world's figures, built by the game's model builders in a real window.</summary>
[Collection(nameof(GameWindow))]
public sealed class ModelTests
{
    /// <summary>Far from any scenery.</summary>
    static readonly Vector3 Origin = new(500, 1, 500);

    /// <summary>
    /// Runs on across both calls of Show, so the second row never repeats an id of the first.
    /// </summary>
    uint nextUid = 900000;

    [Fact]
    public void Weapons_sit_in_hands_and_pooled_models_come_back_clean()
    {
        using var desktop = new TestDesktop();
        using var game = desktop.Start();
        game.WaitForPanel("login_view");
        AddCamera(game.App);

        var first = Show(game, "models-first",
            ("sword", "sword_1", null), ("caster", "brush_1", null), ("bandit", "dagger_1", "dagger_1"));
        var used = first.ConvertAll(static actor => actor.ActRes).ToHashSet();
        foreach (var actor in first)
        {
            // Leaves a changed scale and rim colour on the figure before it goes back to the pool;
            // the colour is checked on the second row.
            actor.InnerGO!.Transform.LocalScale = new Vector3(0.3f);
            actor.Smr!.Material!.SetColor("_RimColor", Color.White);
            ActorManager.Instance.DestroyActor(actor);
        }
        var second = Show(game, "models-reused",
            ("bandit", "dagger_1", "dagger_1"), ("elder", "staff_1", null), ("sword", "sword_1", null));

        // Compared as sets, because the order in which resources are handed out again doesn't
        // matter. The second row differs in its figures, yet must use exactly the same resources.
        Assert.Equal(used, second.ConvertAll(static actor => actor.ActRes).ToHashSet());
        Assert.All(second, static actor => Assert.Equal(Color.Black, actor.Smr!.SharedMaterial!.GetColor("_RimColor")));
        Assert.DoesNotContain(game.Lines, static line => line.Kind is LogKind.Error or LogKind.Exception);
    }

    static void AddCamera(App app)
    {
        var camera = app.World.Create("model camera").Add<Camera>();
        camera.Depth = 100;
        camera.Layers = Layers.Actor;
        camera.FieldOfView = 45;
        camera.Clear = CameraClear.Color;
        camera.Background = Color.White;
        camera.Transform.Position = Origin + new Vector3(0, 2, -8);
        camera.Transform.LookAt(Origin + Vector3.UnitY);
    }

    /// <summary>
    /// The distance limit leaves out props under the same root that aren't near the row.
    /// </summary>
    static List<Transform> ShownWeapons() =>
        [.. PropResManager.Instance.GetRootGOTrans().Children
            .Where(static weapon => Vector3.Distance(weapon.Position, Origin) < 10)];

    /// <summary>Builds a row of persons, and checks that the weapons in view are exactly those in their hands.</summary>
    List<Actor> Show(GameWindow game, string screenshot, params (string Figure, string Main, string? Off)[] looks)
    {
        var actors = looks.Select((look, index) =>
        {
            // Puts the middle one of three figures on Origin, with the others 1.2 to either side.
            var position = Origin + (Vector3.UnitX * 1.2f * (index - 1));
            var actor = ActorManager.Instance.CreatePlayerHero(nextUid++, ActorInfoCreator.OfType(1), position, 160);
            var data = actor.ActData;
            data.bodyName = $"person_{look.Figure}0";
            data.headName = $"person_{look.Figure}1";
            data.mainHandName = look.Main;
            data.offHandName = look.Off;

            // Takes the queued request back and builds the entity directly, now that the looks
            // above are set.
            ActorManager.Instance.RemoveEntityCreateRequest(actor);
            ActorEntityFactory.Instance.CreateEntity(actor);
            return actor;
        }).ToList();
        // One weapon per figure, two with an off hand: the first row needs 1 + 1 + 2 = 4 before
        // the positions are compared.
        game.StepUntil(() => ShownWeapons().Count == looks.Sum(static look => look.Off == null ? 1 : 2));
        game.SaveScreenshot(screenshot);
        // Pairs names with bones by index, so GetAllWeaponsNames and boneNames must list the hands
        // in the same order.
        var hands = actors.SelectMany(static actor => actor.GetAllWeaponsNames.Zip(PropInstance.boneNames,
            (name, bone) => (Name: name, actor.Trans!.FindDeep(bone)!.Position))).ToList();
        Assert.All(ShownWeapons(), weapon =>
            Assert.Contains(hands, hand => hand.Name == weapon.Object.Name && hand.Position.Near(weapon.Position)));
        return actors;
    }
}
