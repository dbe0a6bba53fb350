using System.Globalization;

namespace Vorn;

/// <summary>Lets an environment variable choose the seeds of all random tests. The Game tests compile this file too.</summary>
static class TestSeeds
{
    /// <summary>Holds seeds and ranges of seeds, such as "17", "7,8,9" or "1-100000".</summary>
    public const string Variable = "VORN_SEEDS";

    /// <param name="defaults">In the same format; used if the variable isn't set.</param>
    public static int[] Read(string defaults) =>
        [.. (Environment.GetEnvironmentVariable(Variable) ?? defaults).Split(',').SelectMany(Expand)];

    static IEnumerable<int> Expand(string range)
    {
        var ends = Array.ConvertAll(range.Split('-'), static end => int.Parse(end, CultureInfo.InvariantCulture));
        return Enumerable.Range(ends[0], ends[^1] - ends[0] + 1);
    }
}
