using CusProtobuf;

namespace Vorn.Server;

/// <summary>Runs a <see cref="Course"/> for each player who enters a dungeon with phases, and hands out its rewards.</summary>
sealed class Courses
{
    const int Victory = 1;

    readonly Travel travel;
    readonly Bags bags;

    public Courses(Travel travel, Bags bags)
    {
        this.travel = travel;
        this.bags = bags;
        travel.Started += Start;
    }

    /// <summary>Raised with the map's id when a player has won a dungeon.</summary>
    public event Action<Player, int>? Cleared;

    /// <summary>Waits until the client has loaded the map, so that no story runs behind the loading screen.</summary>
    void Start(PlayerCharacter character)
    {
        if (character.Player is not { Visit: { Map.Data.Phases.Length: > 0 } visit } player) return;
        if (visit.Course is { } running)
        {
            running.SendState();
            return;
        }
        var course = visit.Course = new Course(character);
        // An accepted report gets its response when the phase finishes its nodes.
        visit.AcceptNodeReport = course.EndStory;
        course.Advanced += () => Reward(player, course);
        course.Ended += () => travel.SendHome(player);
        course.Start();
    }

    void Reward(Player player, Course course)
    {
        if (bags.Give(player, course.Phase.Rewards, static stack => stack) is { Count: > 0 } given)
        {
            var response = new DupRewardRsp();
            response.rewards.AddRange(given.Select(static stack => new PItem { itemId = stack.Kind, itemNum = stack.Count }));
            player.Outbox.Post(response);
        }
        if (!course.IsCleared) return;
        Cleared?.Invoke(player, player.Visit!.Map.Id);
        player.Outbox.Post(new FinishDupRsp { result = Victory });
    }
}
