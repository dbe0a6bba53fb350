using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class NotificationManagerTests : IDisposable
{
    /// <summary>Scripts use ids that have no name.</summary>
    const int Id = 9001;

    readonly List<string> heard = [];

    public void Dispose() => Shared.Forget();

    static NotificationManager Bus => NotificationManager.Instance;

    /// <summary>Two wrappings of the same script function call themselves equal.</summary>
    sealed record Listener(string Name, List<string> Heard, Action? Act = null)
    {
        public void Hear(int _, object? argument)
        {
            Heard.Add($"{Name}:{argument}");
            Act?.Invoke();
        }
    }

    BaseDelegate<int, object?> Hears(string name, Action? act = null) => new Listener(name, heard, act).Hear;

    string Post(object? argument = null)
    {
        heard.Clear();
        Bus.PostMessage(Id, argument);
        return string.Join(" ", heard);
    }

    [Fact]
    public void A_post_reaches_those_who_listened_when_it_began()
    {
        Listener leaver = null!;
        leaver = new Listener("leaver", heard, Change);
        Bus.AddMessage(Id, leaver.Hear);
        Bus.AddMessage(Id, Hears("next"));
        Assert.Equal("leaver:1 next:1", Post(1));
        Assert.Equal("newcomer:2", Post(2));

        void Change()
        {
            Bus.RemoveMessage(Id, leaver.Hear);
            Bus.RemoveMessage(Id, Hears("next"));
            Bus.AddMessage(Id, Hears("newcomer"));
        }
    }

    [Fact]
    public void A_handler_made_anew_removes_the_last_one_of_the_same_object_and_method()
    {
        Bus.RemoveMessage(Id, Hears("a"));
        foreach (var name in new[] { "a", "b", "a", "c" }) Bus.AddMessage(Id, Hears(name));
        Bus.RemoveMessage(Id, Hears("stranger"));
        Assert.Equal("a: b: a: c:", Post());
        Bus.RemoveMessage(Id, Hears("a"));
        Assert.Equal("a: b: c:", Post());
    }

    [Fact]
    public void A_handler_that_throws_ends_its_post_and_no_other()
    {
        var fails = true;
        Bus.AddMessage(Id, Hears("bad", () => ObjectDisposedException.ThrowIf(fails, this)));
        Bus.AddMessage(Id, Hears("good"));
        Assert.Throws<ObjectDisposedException>(() => Post());
        Assert.Equal(["bad:"], heard);
        fails = false;
        Assert.Equal("bad: good:", Post());
    }

    [Fact]
    public void Commands_carry_their_name_and_an_empty_one_calls_nobody()
    {
        foreach (var name in new[] { "", "go" }) Bus.AddCommand(name, heard.Add);
        foreach (var name in new[] { null, "", "unheard", "go" }) Bus.PostCommand(name);
        Assert.Equal(["go"], heard);
        Bus.RemoveCommand("go", heard.Add);
        Bus.PostCommand("go");
        Assert.Equal(["go"], heard);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_reset_nobody_is_called(bool destroyed)
    {
        Bus.AddMessage(Id, Hears("a"));
        Bus.AddCommand("go", heard.Add);
        if (destroyed) Bus.Destory();
        else Bus.Reset();
        Assert.Equal("", Post());
        Bus.PostCommand("go");
        Assert.Empty(heard);
    }
}
