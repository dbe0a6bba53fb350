namespace Vorn.Core;

/// <summary>The rules for skin part names. A name ends in 0 for a body and in 1 for a head; the body comes first.</summary>
static class PartNames
{
    /// <summary>Two skeletons wear the parts of another.</summary>
    public static string ConvertName(string name) =>
        name.Contains("malemage") ? name.Replace("malemage", "blade") : name.Replace("femaleblade", "mage");

    /// <summary>Returns the entity's parts with the given body and head, where those are not empty, all converted.</summary>
    public static string[] Dress(List<string> entityParts, string? head, string? body)
    {
        string[] parts = [.. entityParts];
        if (parts.Length > 0 && !string.IsNullOrEmpty(body)) parts[0] = body;
        if (parts.Length > 1 && !string.IsNullOrEmpty(head)) parts[1] = head;
        return Array.ConvertAll(parts, ConvertName);
    }

    /// <summary>An empty name fits every skeleton.</summary>
    public static bool Fits(string? part, string convertBoneName) => string.IsNullOrEmpty(part) || part.Contains(convertBoneName);

    public static bool IsTheSamePart(string? a, string? b) => (a, b) is ([.., '0'], [.., '0']) or ([.., '1'], [.., '1']);

    public static bool CheckPartArrayIsCorrect(string[] parts) => parts.Length > 0 && !parts.Any(string.IsNullOrEmpty);

    /// <summary>Completes an empty name with the current part of the other kind. The results are matched by kind later.</summary>
    public static (string? Head, string? Body) FillHeadAndBodyIfEmpty(string[] parts, string? head, string? body)
    {
        if (parts is not [var first, var second, ..]) return (head, body);
        return (string.IsNullOrEmpty(head), string.IsNullOrEmpty(body)) switch
        {
            (true, true) => (first, second),
            (true, false) => (OtherThan(body), body),
            (false, true) => (head, OtherThan(head)),
            _ => (head, body),
        };

        string? OtherThan(string? given) => IsTheSamePart(first, given) ? second : IsTheSamePart(second, given) ? first : null;
    }

    /// <summary>Returns a copy in which each name replaces the part of its kind; in an incomplete list, by position.</summary>
    public static string[] Change(string[] parts, string? head, string? body) => CheckPartArrayIsCorrect(parts)
        ? Array.ConvertAll(parts, part => Replace(part, head, body))
        : [head ?? "", body ?? "", .. parts.Skip(2)];

    /// <summary>Returns the name that is of the same kind as <paramref name="part"/>, or else the part itself.</summary>
    public static string Replace(string part, string? head, string? body) =>
        IsTheSamePart(part, body) ? body! : IsTheSamePart(part, head) ? head! : part;
}
