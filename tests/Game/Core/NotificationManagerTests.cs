/*
 * Exercises NotificationManager, which passes messages by number and commands by name to
 * registered handlers. Handler builds listeners that write name:argument into the shared received
 * list; Post clears that list, sends one message and returns what was heard, in order. PostCommand
 * does not clear it, so its entries add to those already there.
 */
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class NotificationManagerTests : IDisposable
{
    /// <summary>Scripts use ids that are not in the enum.</summary>
    const int Id = 9001;

    readonly GameStage stage = new();
    readonly List<string> received = [];

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Read anew on each use, so a call after Destory goes to whatever instance is current then.
    /// </summary>
    static NotificationManager Bus => NotificationManager.Instance;

    /// <summary>Compares by value, like two wrappers of the same script function.</summary>
    sealed record Listener(string Name, List<string> Received, Action? Act = null)
    {
        public void Handle(int _, object? argument)
        {
            // Recorded before Act runs, so a handler that throws still shows up.
            Received.Add($"{Name}:{argument}");
            Act?.Invoke();
        }
    }

    /// <summary>
    /// Each call builds a new listener, yet two with the same name and Act are equal. Removal
    /// therefore has to compare targets by Equals, since .NET's own delegate equality wants the
    /// same target object.
    /// </summary>
    BaseDelegate<int, object?> Handler(string name, Action? act = null) => new Listener(name, received, act).Handle;

    string Post(object? argument = null)
    {
        received.Clear();
        Bus.PostMessage(Id, argument);
        return string.Join(" ", received);
    }

    [Fact]
    public void Post_calls_the_listeners_registered_when_it_began()
    {
        Listener leaver = null!;
        leaver = new Listener("leaver", received, Change);
        Bus.AddMessage(Id, leaver.Handle);
        Bus.AddMessage(Id, Handler("next"));
        // Although leaver's action removes next during the post, next is still called, and
        // newcomer waits for the second post.
        Assert.Equal("leaver:1 next:1", Post(1));
        Assert.Equal("newcomer:2", Post(2));

        void Change()
        {
            Bus.RemoveMessage(Id, leaver.Handle);
            Bus.RemoveMessage(Id, Handler("next"));
            Bus.AddMessage(Id, Handler("newcomer"));
        }
    }

    [Fact]
    public void Equal_delegate_removes_the_last_handler_with_the_same_target_and_method()
    {
        Bus.RemoveMessage(Id, Handler("a"));
        foreach (var name in new[] { "a", "b", "a", "c" }) Bus.AddMessage(Id, Handler(name));
        Bus.RemoveMessage(Id, Handler("unregistered"));
        Assert.Equal("a: b: a: c:", Post());
        Bus.RemoveMessage(Id, Handler("a"));
        Assert.Equal("a: b: c:", Post());
    }

    [Fact]
    public void Handler_exception_aborts_only_its_own_post()
    {
        var fails = true;
        Bus.AddMessage(Id, Handler("bad", () => ObjectDisposedException.ThrowIf(fails, this)));
        Bus.AddMessage(Id, Handler("good"));
        Assert.Throws<ObjectDisposedException>(() => Post());
        Assert.Equal(["bad:"], received);
        fails = false;
        // The failed post leaves nothing behind: both handlers are still registered and called.
        Assert.Equal("bad: good:", Post());
    }

    [Fact]
    public void Commands_pass_their_name_and_an_empty_command_calls_no_handler()
    {
        // The empty name can be registered, but posting it calls nothing.
        foreach (var name in new[] { "", "go" }) Bus.AddCommand(name, received.Add);
        foreach (var name in new[] { null, "", "unheard", "go" }) Bus.PostCommand(name);
        Assert.Equal(["go"], received);
        // This is a new delegate with the same target and method as the registered one, which is
        // enough to match.
        Bus.RemoveCommand("go", received.Add);
        Bus.PostCommand("go");
        Assert.Equal(["go"], received);
    }

    [Fact]
    public void Handlers_registered_twice_are_called_once_and_removed_at_once()
    {
        var handlers = new BusHandlers { Messages = [((ENotificationInfo)Id, Handler("a"))], Commands = [("go", received.Add)] };
        handlers.Register();
        handlers.Register();
        Post();
        Bus.PostCommand("go");
        Assert.Equal(["a:", "go"], received);
        handlers.Remove();
        // Clears the list, so the assertion covers only what arrives after Remove.
        Post();
        Bus.PostCommand("go");
        Assert.Empty(received);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Reset_removes_all_handlers(bool destroyed)
    {
        Bus.AddMessage(Id, Handler("a"));
        Bus.AddCommand("go", received.Add);
        if (destroyed) Bus.Destory();
        else Bus.Reset();
        Assert.Equal("", Post());
        Bus.PostCommand("go");
        Assert.Empty(received);
    }
}
