namespace Vorn.Core;

public static class MethodExtensions
{
    public static string[]? JsonSimpleDecode(this string? json) => json is { Length: > 2 } ? json[1..^1].Split(',') : null;
}
