/*
 * Checks the table of rules that decides how a cell treats its update requests. CellRule.Find
 * looks a rule up by request code and kind of user, and ShouldApply compares the value shown
 * before with the new one.
 */
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class CellRuleTests
{
    /// <summary>
    /// A request that repeats what a cell already shows is skipped, unless other code may have changed the value.
    /// </summary>
    [Theory]
    [InlineData(1, "a", "a", false)]
    [InlineData(1, "a", "b", true)]
    [InlineData(1, "", "", true)]
    [InlineData(10, 0, 0, true)]
    [InlineData(10, 7, 7, false)]
    [InlineData(13, 0f, 0f, true)]
    [InlineData(5, new[] { 1, 2 }, new[] { 1, 2 }, false)]
    [InlineData(5, new[] { 1, 2 }, new[] { 1, 3 }, true)]
    [InlineData(5, new[] { 1, 2 }, null, true)]
    [InlineData(21, 3, 3, true)]
    [InlineData(19, null, null, false)]
    public void Request_is_applied_only_when_it_changes_something(int code, object? before, object? now, bool counts) =>
        Assert.Equal(counts, CellRule.Find(code, CellUsers.Lists)!.ShouldApply(before, now));

    [Fact]
    public void Lists_and_queues_each_support_their_own_request_codes()
    {
        // Tries the codes -1 to 58 and keeps those with a rule, so adding or removing a rule in
        // that range changes the string.
        static string Codes(CellUsers user) =>
            string.Join(' ', Enumerable.Range(-1, 60).Where(code => CellRule.Find(code, user) != null));
        // Codes 6, 7, 10, 12 and 17 work only in lists, 16, 18 and 41 only in queues.
        Assert.Equal("1 2 3 4 5 6 7 9 10 11 12 13 14 15 17 19 20 21 22 23 30 36 38 39 40 42 43", Codes(CellUsers.Lists));
        Assert.Equal("1 2 3 4 5 9 11 13 14 15 16 18 19 20 21 22 23 30 36 38 39 40 41 42 43", Codes(CellUsers.Queues));
    }
}
