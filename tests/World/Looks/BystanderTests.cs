/*
 * Puts two clients side by side and compares how each shows the same player, Mira. Each step
 * changes something on the server, on a connection or in what Bo's client may show, then gives
 * both clients time to settle. Describe turns the actor into text on each client, and the two
 * texts must match. The steps build on one another: looks, companions and the morph carry over, so
 * their order matters.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.World.Tests.MapIds;
using static Vorn.World.Tests.Wardrobe;

namespace Vorn.World.Tests;

/// <summary>Whatever happens to a player, and to the client that watches, both clients end up showing the same.</summary>
public sealed class BystanderTests
{
    const int OnTheSpot = 2;

    const int Fox = 6101, Swallow = 6111, Oriole = 6112, Child = 6121, Boar = 6131;

    [Fact]
    public void Bystander_sees_the_player_as_the_player_does()
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 0, CreaturesWander = false });
        var (mira, bo) = (stage.Join("Mira"), stage.Join("Bo", career: 2));
        var items = new Wardrobe(mira);
        // Mira's position on joining is read before she is moved, and later serves as the place
        // out of Bo's sight.
        var (meadow, farAway) = (new Vector3(0, 0, -22), stage.Character("Mira").Position);

        After("dressing", () =>
        {
            Place("Bo", meadow - (4 * Vector3.UnitZ));
            Place("Mira", meadow);
            items.Use(NightRobe, JadeBlade, CraneWings, Ornament, Medal, Title, Deer, Fox, Swallow, Oriole, Child, Boar);
        });
        After("the bystander's reconnect", () => bo.CutAndReconnect());
        After("the player's reconnect", () => mira.CutAndReconnect());
        After("the bystander has entered the map again", () => bo.ChangeMap(Valley));
        After("death", Kill);
        After("revival", () => mira.Send(new ReliveReq { reliveType = OnTheSpot }));
        After("a morph while hidden", () => UseHidden(FoxMask));
        After("a reconnect beside the morph", () => bo.CutAndReconnect());
        // Using an item again undoes it: the second FoxMask ends the morph, and the second Fox
        // sends away the one called while dressing.
        After("the morph's end and other changes while hidden", () => UseHidden(FoxMask, ShimmerRobe, PhoenixWings, Fox));
        After("changes out of sight", () =>
        {
            Place("Mira", farAway);
            // The wait lets Bo's client lose sight of her first, so that the new looks have to
            // reach it when she returns and not as changes to an actor in view.
            stage.Wait(2);
            items.Use(GinkgoRobe, Daggers, Ornament, Deer);
            stage.Wait(1);
            Place("Mira", meadow);
        });
        Assert.Empty(mira.Errors.Concat(bo.Errors));

        // The wait of 3.5 seconds outlasts the three-second interval of the display limit, so a
        // limit raised at the end of an act is in force before the comparison. Both texts carry
        // the name of the change, which a failure then shows.
        void After(string change, Action act)
        {
            act();
            stage.Wait(3.5);
            var uid = stage.Character("Mira").Uid;
            var shown = mira.Get(() => Describe(uid));
            Assert.Equal($"After {change}: {shown}", $"After {change}: {bo.Get(() => Describe(uid))}");
        }

        void Place(string name, Vector3 position)
        {
            var character = stage.Character(name);
            // Snaps to the nearest ground, which has to exist near the position.
            character.Relocate(character.Map.Ground.Nearest(position)!.Value);
        }

        void Kill()
        {
            var character = stage.Character("Mira");
            // Twice the full health kills at whatever health the character has left.
            stage.Simulation.Fights.Damage.Deal(character, character, new Server.Blow(2 * character.MaxHealth));
            Assert.True(character.IsDead);
        }

        // Meanwhile, the bystander shows no other player. Clients apply the limit every three seconds.
        void UseHidden(params int[] changed)
        {
            bo.Run(static () => ActorManager.Instance.UpdateActorModelMaxShowCount(0));
            // The limit of 0 must have taken effect before the items are used, or the change would
            // happen to a visible model.
            stage.Wait(3.5);
            items.Use(changed);
            stage.Wait(2);
            bo.Run(static () => ActorManager.Instance.UpdateActorModelMaxShowCount(10));
        }
    }

    /// <summary>
    /// Gives one client's view of an actor as text, so that a mismatch reads as a difference
    /// between lines. Positions are rounded to whole units, which absorbs small differences in
    /// movement. Buffs and nearby names are sorted because their order may differ between clients.
    /// Without an actor, a model or a state control, there is only "no model".
    /// </summary>
    static string Describe(uint uid)
    {
        var actors = ActorManager.Instance;
        if (actors.GetActorByUID(uid) is not { ActRes: { } model, ActStateControl: { } control } actor) return "no model";
        Actor?[] companions = [actor.follower, actor.baby, actor.escort, actor.pet, actor.pet2];
        var data = actor.ActData;
        return $"""
            {data.NickName}, title {data.titleID}, {data.HP} of {data.MaxHP}, dead {actor.IsDead}, {control.currentState}
            at {actor.Pos.X:F0} {actor.Pos.Z:F0}, visible {actor.Smr!.Enabled}, riding {actor.IsOnRider}
            wears {string.Join(' ', model.PartNameArray.Concat(Near(PropResManager.Instance.GetRootGOTrans())))}
            wings {Entity(actors.GetWingByBelonger(uid))}, mount {Entity(actors.GetMountByBelonger(uid))}
            with {string.Join(' ', companions.Select(Entity))}
            effects {string.Join(' ', Near(App.Current.World.Find(EffectManager.EFFECT_ROOT_NAME)!.Transform))}
            buffs {string.Join(' ', actor.buffOnActor!.GetAllBuffOnActor().Select(static buff => buff.buffId).Order())}
            """;

        // A companion whose entity is not yet created counts as 0, the same as none, so a body
        // missing on one client shows up as a difference.
        static int Entity(Actor? companion) => companion is { IsEntityCreated: true } ? companion.TypeID : 0;

        // Idle effects and weapons stay in their pools without a visible renderer. The rain follows each client's own player, and
        // an effect's name begins with its number.
        IEnumerable<string> Near(Transform pool) => pool.Children
            .Where(child => (child.Position - actor.Pos).Horizontal().Length() < 1)
            .Where(static child => child.Object.GetAll<Renderer>().Exists(static renderer => renderer.Enabled))
            .Select(static child => child.Object.Name.Split('_', 2)[^1])
            .Where(static name => name != "fx_rain")
            .Order();
    }
}
