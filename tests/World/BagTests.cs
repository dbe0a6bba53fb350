/*
 * Plays through the bag as a user would: taps buttons on the client, waits for panels and tips,
 * and reads the texts shown. Each test gets its own WorldStage, and the constructor joins as Mira
 * and opens the bag, so every test starts on that page. Where taps can't easily create a
 * situation, the test reaches behind the client, by setting the server's character, dealing damage
 * or handing the client a message. OpenItem, Confirm and AwaitTip wrap the recurring steps.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>The bag's pages, used by taps against the real server.</summary>
public sealed class BagTests : IDisposable
{
    /// <summary>
    /// Pills and Scroll are the slots those items lie in; the other two are the bag's first and
    /// largest size.
    /// </summary>
    const int Pills = 4, Scroll = 8, StartSlots = 30, MaxSlots = 60;

    /// <summary>
    /// Without bots and wandering creatures, nothing else interferes with Mira's health or bag.
    /// </summary>
    readonly WorldStage stage = new(static settings => settings with { Bots = 0, CreaturesWander = false });

    public BagTests()
    {
        Client = stage.Join("Mira");
        Client.TapIcon("bag");
        Client.WaitForPanel("bag_view");
    }

    /// <summary>Owned by the stage.</summary>
    GameClient Client { get; }

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Sale_and_expansion_ask_with_their_price_and_the_new_slots_are_in_sight()
    {
        OpenItem(Pills);
        Confirm("item_view", "sell", "Sell Renewal Pill ×30 for 150 coins?");
        // The sale brings 150 coins, so Mira had 200 before it.
        Client.StepUntil(static () => Panels.Read("bag_view", "coins") == "350", seconds: 1);

        // Six expansions, from 35 to 60 slots, cost 300 of the 350 coins and leave the 50 checked
        // at the end.
        for (var slots = StartSlots + 5; slots <= MaxSlots; slots += 5)
        {
            Confirm("bag_view", "more", "Add 5 slots for 50 coins?");
            // The new last slot must exist and its centre must lie within the visible list, so the
            // page has to scroll down to it.
            Client.StepUntil(() => Panels.Element("bag_view", $"slots/{slots}/slot") is { } last
                && Panels.Bounds("bag_view", "slots").Contains(last.GetRect(true).Center), seconds: 1);
        }

        // At the largest size the button gives a tip instead of a question, and no coins are
        // taken.
        Client.Tap("bag_view", "more");
        AwaitTip("Your bag can't grow any larger.");
        Assert.Equal("50", Panels.Read("bag_view", "coins"));
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Only_an_item_that_does_something_can_be_used_and_pills_one_at_a_time()
    {
        OpenItem(Scroll);
        Assert.Equal((false, true), (Panels.Shows("item_view", "use"), Panels.Shows("item_view", "sell")));
        Client.Tap("item_view", "close");

        OpenItem(Pills);
        Client.Tap("item_view", "use");
        AwaitTip("You aren't hurt, so you keep it.");

        // Lowers the health on the server, since a pill is refused at full health.
        stage.Character("Mira").Health = 100;
        // The first pill is used and the second refused while it works, so the count drops only
        // from 30 to 29.
        foreach (var _ in new int[2])
        {
            OpenItem(Pills);
            Client.Tap("item_view", "use");
            stage.Wait(0.5);
        }
        AwaitTip("The last one is still working.");
        Assert.Equal("29", Panels.Read("bag_view", $"slots/{Pills}/count"));
        Client.Tap("bag_view", "close");
        Client.StepUntil(static () => Panels.Shows("buff_row", "buff_1"), seconds: 1);

        var mira = stage.Character("Mira");
        // Twice the full health is sure to kill, which brings up the revival panel.
        stage.Simulation.Fights.Damage.Deal(mira, mira, new Server.Blow(2 * mira.MaxHealth));
        Client.StepUntil(static () => Panels.Shows("revival_view", "here"), seconds: 3);
        Client.TapIcon("bag");
        OpenItem(Pills);
        Client.Tap("item_view", "use");
        AwaitTip("You must rise before you can use that.");
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void News_of_a_gained_item_waits_until_the_page_has_closed()
    {
        Client.Tap("bag_view", "close");
        Gain(900);
        Client.StepUntil(IsNewsShown, seconds: 1);
        Client.TapIcon("bag");
        Client.WaitForPanel("bag_view");
        Assert.False(IsNewsShown());
        Gain(901);
        // Gives the news ample time to appear wrongly while the bag is open.
        stage.Wait(3);
        Assert.False(IsNewsShown());

        Client.Tap("bag_view", "close");
        Client.StepUntil(IsNewsShown, seconds: 1);
        Client.StepUntil(static () => !IsNewsShown(), seconds: 5);
        Assert.Empty(Client.Errors);

        // Hands the message straight to the client, as if the server had sent it. Each uid also
        // gets its own slot: 900 goes to slot 20 and 901 to slot 21.
        void Gain(int uid) => Client.Receive(new CreatePackItemRsp
        {
            packItemList = { new() { uid = uid, itemId = 2001, itemNum = 3, slot = uid - 880 } },
        });

        // The text may exist while hidden or parked beyond the right edge of the screen, so it
        // counts only when active and left of that edge.
        static bool IsNewsShown() => App.Current.World.Roots.SelectMany(static root => root.Object.GetAll<Text>())
            .Any(static text => text.Content == "Renewal Pill ×3" && text.Object.ActiveInHierarchy
                && text.Transform.Position.X < App.Current.Screen.Width);
    }

    void OpenItem(int slot)
    {
        stage.Wait(0.5);
        Client.Tap("bag_view", $"slots/{slot}/slot");
        Client.WaitForPanel("item_view");
    }

    /// <summary>
    /// Compares the whole question, price included, before accepting, so a wrong price fails before
    /// anything is bought or sold.
    /// </summary>
    void Confirm(string panel, string button, string question)
    {
        Client.Tap(panel, button);
        Client.WaitForPanel("msg_tip");
        Assert.Equal(question, Panels.Read("msg_tip", "content_txt"));
        Client.Tap("msg_tip", "ok_btn");
    }

    /// <summary>
    /// Looks through the texts of all roots, because a tip isn't tied to the panel that caused it.
    /// </summary>
    void AwaitTip(string text) => Client.StepUntil(
        () => App.Current.World.Roots.SelectMany(static root => root.Object.GetAll<Text>()).Any(shown => shown.Content == text),
        seconds: 1);
}
