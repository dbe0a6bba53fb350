using System.Globalization;

namespace Vorn;

/// <summary>Lets an environment variable choose the seeds of all random tests. The Game tests compile this file too.</summary>
static class TestSeeds
{
    /// <summary>Holds seeds and ranges of seeds, such as "17", "7,8,9" or "1-100000", or "all", as in ./test.</summary>
    public const string Variable = "VORN_SEEDS";

    /// <param name="few">In the same format; used if the variable isn't set.</param>
    /// <param name="all">Used if the variable is "all"; null for the same few.</param>
    public static int[] Read(string few, string? all = null)
    {
        var seeds = Environment.GetEnvironmentVariable(Variable) ?? few;
        if (seeds == "all") seeds = all ?? few;
        return [.. seeds.Split(',').SelectMany(Expand)];
    }

    static IEnumerable<int> Expand(string range)
    {
        var ends = Array.ConvertAll(range.Split('-'), static end => int.Parse(end, CultureInfo.InvariantCulture));
        return Enumerable.Range(ends[0], ends[^1] - ends[0] + 1);
    }
}
