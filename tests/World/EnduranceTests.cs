/*
 * Runs two seeded fixtures briefly, one that plays at random and one that sends broken messages,
 * and fails with the reports they have collected.
 */
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>Short runs of the fixtures that <c>bench/World/Endurance.cs</c> runs at length; see tests/Stage/README.md.</summary>
public sealed class EnduranceTests
{
    /// <summary>
    /// Gives one test case per seed. MemberData looks it up by name, so it must stay public and
    /// static.
    /// </summary>
    public static TheoryData<int> Seeds => [.. TestSeeds.Read("2")];

    [Theory]
    [MemberData(nameof(Seeds))]
    public void Random_play_logs_no_error_and_never_gets_stuck(int seed)
    {
        using var monkey = new Monkey(seed) { SignsOut = true };
        monkey.SkipToLastTask();

        monkey.PlayUntil(minutes: 4);

        AssertNone(monkey.Findings);
        // A monkey that hardly played would have no findings either, so at least 11 tapped panels
        // are required.
        Assert.True(monkey.TappedPanels.Count() > 10, $"Only these were tapped: {string.Join(' ', monkey.TappedPanels)}");
    }

    [Theory]
    [MemberData(nameof(Seeds))]
    public void Broken_messages_throw_nothing_and_the_player_walks_afterwards(int seed)
    {
        using var fuzzer = new MessageFuzzer(seed, Valley);

        fuzzer.Run(mixtures: 4);

        AssertNone(fuzzer.Findings);
        Assert.Contains(CusProtobuf.SyncActorDamageRsp.Type, fuzzer.Types);
    }

    /// <summary>Assert.Empty would cut the reports short.</summary>
    static void AssertNone(Findings findings) => Assert.True(findings.Reports.Count == 0, string.Join('\n', findings.Reports));
}
