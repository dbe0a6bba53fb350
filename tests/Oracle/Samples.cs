using System.Collections;
using System.Collections.Frozen;
using Vorn.Protocol;

namespace Vorn.Oracle;

/// <summary>
/// Generates random messages, deterministically from a seed. A real server sets the same fields for the same event, so each
/// message type has only a few shapes (sets of present fields). Some numbers are their type's minimum or maximum.
/// </summary>
/// <param name="texts">If false, string fields are absent or empty.</param>
public sealed class Samples(int seed, bool texts = true)
{
    public const int Shapes = 4;
    const int MaxListLength = 4;

    static readonly FrozenDictionary<string, MessageType> Types = MessageTypes.All.ToFrozenDictionary(type => type.Name);

    readonly Random random = new(seed);

    public Message Make(MessageType type) => Make(type, random.Next(Shapes));

    /// <param name="shape">Selects which fields are present; shape 0 has all of them.</param>
    public Message Make(MessageType type, int shape)
    {
        var message = type.Create();
        var choice = new Random(type.Index * Shapes + shape);
        double density = shape == 0 ? 1 : choice.NextDouble();
        foreach (var field in ReferenceDescriptors.Find(type.Name).Fields.InDeclarationOrder())
        {
            if (!field.IsRequired && choice.NextDouble() > density) continue;
            var member = message.GetType().GetProperty(field.Name)!;
            if (field.IsRepeated) FillList((IList)member.GetValue(message)!, member.PropertyType.GetGenericArguments()[0]);
            else member.SetValue(message, MakeValue(member.PropertyType));
        }
        return message;
    }

    void FillList(IList list, Type element)
    {
        for (int count = random.Next(MaxListLength + 1); count > 0; count--) list.Add(MakeValue(element));
    }

    object MakeValue(Type type) => type switch
    {
        _ when type == typeof(string) => texts ? MakeText() : "",
        _ when type == typeof(byte[]) => new byte[random.Next(100)],
        _ when type == typeof(float) => random.NextSingle() * 1000,
        _ when type == typeof(double) => random.NextDouble(),
        _ when type == typeof(int) => random.Next(20) == 0 ? int.MinValue : (int)MakeNumber(18) - 1,
        _ when type == typeof(uint) => random.Next(20) == 0 ? uint.MaxValue : (uint)MakeNumber(18),
        _ when type == typeof(long) => random.Next(20) == 0 ? long.MinValue : MakeNumber(42) - 1,
        _ when type == typeof(ulong) => random.Next(20) == 0 ? ulong.MaxValue : (ulong)MakeNumber(42),
        _ => Make(Types[type.Name]),
    };

    string MakeText() => random.Next(10) switch
    {
        0 => "",
        < 4 => $"玩家{random.Next(1000)}",
        _ => $"icon_{random.Next(10_000)}",
    };

    /// <summary>Uniform in bit length, so small values are as common as in real traffic.</summary>
    long MakeNumber(int bits) => random.NextInt64(1L << random.Next(bits));
}
