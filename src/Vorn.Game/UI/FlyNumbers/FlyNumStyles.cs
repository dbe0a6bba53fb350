using System.Globalization;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The gradients of the numbers, by their row in the font style table.</summary>
enum FlyNumGradient : uint
{
    Dodge = 101,
    Force,
    Critical,
    Dealt,
    Combo,
    Absorb,
    Received,
    Healed,
}

/// <summary>Caches the words and gradients of the hit types, which come from the scripts' tables.</summary>
sealed class FlyNumStyles
{
    readonly Dictionary<FlyNumGradient, string[]> gradients = [];
    string[]? damageTypeArray;

    public static FlyNumStyles Instance => Shared.Of<FlyNumStyles>();

    /// <summary>By <see cref="EHurtType"/>; 0 for a type without a word.</summary>
    static ReadOnlySpan<int> WordTextIds => [0, 310035, 310036, 310038, 0, 310042, 310043, 310044];

    public void ForgetWords() => damageTypeArray = null;

    /// <summary>Returns null for an unknown hit type.</summary>
    public string? Word(EHurtType type)
    {
        damageTypeArray ??= Array.ConvertAll(WordTextIds.ToArray(), static id => id == 0 ? "" : TextTable.GetTextByID(id) ?? "");
        return (uint)type < damageTypeArray.Length ? damageTypeArray[(int)type] : null;
    }

    /// <summary>Formats a change of health, such as "-12". Negative damage is healing, and reads "+12".</summary>
    public string? Signed(EHurtType type, long damage) => type is EHurtType.Normal or EHurtType.knocking
        ? string.Create(CultureInfo.InvariantCulture, $"{(damage < 0 ? "+" : "-")}{Word(type)}{Int128.Abs(damage)}")
        : Word(type);

    public string[] Corners(FlyNumGradient gradient)
    {
        if (!gradients.TryGetValue(gradient, out var corners))
        {
            gradients[gradient] = corners = FontInfoTable.GetFontConfigGradient((uint)gradient);
        }
        return corners;
    }
}
