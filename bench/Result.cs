namespace Vorn.Bench;

/// <summary>One row of the output.</summary>
/// <param name="Value">The ratio of our time to the other library's, unless the name states a unit.</param>
/// <param name="Limit">The largest value that passes; null if the value is only reported.</param>
sealed record Result(string Name, double Value, double? Limit = null, string Details = "")
{
    public static string Header => $"{"",-52} {"value",7}  {"limit",5}";

    public bool ExceedsLimit => Limit is { } limit && !(Value <= limit);

    public override string ToString() =>
        $"{Name,-52} {Value,7:0.##}  {Limit,5:0.##}  {(ExceedsLimit ? "FAIL" : ""),-4}  {Details}".TrimEnd();
}
