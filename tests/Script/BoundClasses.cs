/*
 * Gives the script tests a set of types to call from Lua: overloads, an inherited member, an enum,
 * a struct, a delegate and one class that is left unmarked. The methods return text or numbers
 * that show which overload ran and how its arguments arrived, so a test need only compare what a
 * script prints. Hero.Last is static and outlives a single runtime, so a test that sets it has to
 * clear it.
 */
using System.Numerics;

namespace Vorn.Script.Tests;

public delegate int Rating(string name, uint level);

[ForScripts]
public enum Mood
{
    Calm = 1,
    Angry = 7,
}

public class Being
{
    [ForScripts] public string Name { get; set; } = "";

    [ForScripts] public virtual string Greet(string other) => $"{Name} greets {other}";
}

/// <summary>Covers every kind of member that the binding supports.</summary>
[ForScripts]
public sealed class Hero(string name, int level = 1) : Being
{
    /// <summary>
    /// One above the smallest long. A double cannot hold this value exactly, so a conversion
    /// through floating point would show in the printed digits.
    /// </summary>
    public long Id = long.MinValue + 1;

    public static Hero? Last { get; set; }

    public int Level { get; } = level;

    public string Title => name;

    public Mood Mood { get; set; }

    public override string Greet(string other) => $"{name} bows to {other}";

    public string Strike(int power) => $"by number {power}";

    public string Strike(string weapon) => $"by text {weapon}";

    /// <summary>
    /// The constructor parameter name does not set the inherited Name, so a hero made by Hero('Wu')
    /// gives an empty text here: "at  x2".
    /// </summary>
    public string Strike(Being other, int times = 2) => $"at {other.Name} x{times}";

    public Vector3 Step(Vector3 from, float far) => from + (Vector3.UnitZ * far);

    public static int Sum(int[] numbers) => numbers.Sum();

    public static List<string> Sorted(List<string> names) => [.. names.Order()];

    public static string Spell(Dictionary<string, string> words) => string.Join(' ', words.OrderBy(word => word.Key));

    public static int Rate(Rating rating) => rating("hero", uint.MaxValue);

    public static void Fail() => throw new InvalidOperationException("no sword");

    public static object? Echo(object? value) => value;

    public static int Count(Purse[] purses) => purses.Sum(static purse => purse.Coins);
}

[ForScripts]
public struct Purse()
{
    public int Coins { get; set; }

    public void Earn(int coins) => Coins += coins;
}

/// <summary>Not marked [ForScripts], so it must be unreachable from scripts.</summary>
public static class Secret
{
    public static string Word => "xyzzy";
}
