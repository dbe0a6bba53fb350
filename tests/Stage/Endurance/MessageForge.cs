using System.Collections;
using System.Reflection;
using Vorn.Protocol;

namespace Vorn.World.Tests;

/// <summary>How the fields of a forged message are filled. Actor ids are valid in all but <see cref="Missing"/>.</summary>
enum Flaw
{
    Missing,
    Zero,
    Largest,
    Smallest,

    /// <summary>Mostly plausible values, so that the few broken ones get past a handler's first checks.</summary>
    Mixed,
}

/// <summary>Builds broken messages of any type from the fields of its generated class.</summary>
sealed class MessageForge(Random random)
{
    /// <summary>Deeper records are left out; some types contain themselves.</summary>
    const int MaxDepth = 5;

    static readonly string[] actorFields = ["uid", "uids", "uidList", "targetId", "sourceUid", "droperUid"];

    /// <summary>By type: zero, the largest, the smallest, and other awkward values.</summary>
    static readonly Dictionary<Type, object[]> extremes = new()
    {
        [typeof(int)] = [0, int.MaxValue, int.MinValue, -1, 99_999],
        [typeof(uint)] = [0u, uint.MaxValue, 1u << 31, (uint)int.MaxValue, 99_999u],
        [typeof(long)] = [0L, long.MaxValue, long.MinValue, -1L],
        [typeof(ulong)] = [0ul, ulong.MaxValue, 1ul << 63, (ulong)long.MaxValue],
        [typeof(float)] = [0f, float.MaxValue, float.NaN, float.NegativeInfinity, -1f, 1e9f, float.Epsilon],
        [typeof(double)] = [0d, double.MaxValue, double.NaN, double.NegativeInfinity, -1d],
        [typeof(string)] = ["", new string('字', 5000), "{9}%s[999#-1#<b>\0\n"],
        [typeof(byte[])] = [Array.Empty<byte>(), new byte[60_000], new byte[] { 0xFF }],
    };

    /// <summary>Values from real messages, by field name and type.</summary>
    readonly Dictionary<(string, Type), List<object>> samples = [];

    /// <summary>Lists the fields of a message, with long values shortened.</summary>
    public static string Describe(object? value) => value switch
    {
        Message message =>
            $"{{{string.Join(' ', PresentFields(message).Select(one => $"{one.Name}={Describe(one.GetValue(message))}"))}}}",
        string { Length: > 20 } or byte[] => $"({((IEnumerable)value).Cast<object>().Count()} long)",
        IList list => $"[{string.Join(' ', list.Cast<object>().Select(Describe))}]",
        _ => $"{value}",
    };

    /// <summary>Remembers the values in a real message as plausible for all fields of the same name.</summary>
    public void Learn(Message message)
    {
        foreach (var field in PresentFields(message))
        {
            var content = field.GetValue(message)!;
            foreach (var value in content is IList { IsFixedSize: false } list ? list.Cast<object>() : [content])
            {
                var key = (field.Name, value.GetType());
                if (value is Message record) Learn(record);
                else if (!samples.TryGetValue(key, out var known)) samples[key] = [value];
                else if (!known.Contains(value)) known.Add(value);
            }
        }
    }

    /// <param name="uids">Each field that names an actor gets one of these.</param>
    public Message Create(MessageType type, Flaw flaw, uint[] uids) => flaw == Flaw.Missing
        ? type.Create()
        : Fill(type.Create(), new Recipe(flaw, uids, Rarity: random.Next(2) == 0 ? 5 : 40), depth: 0);

    static IEnumerable<PropertyInfo> Fields(Message message) => message.GetType().GetProperties()
        .Where(static property => property.PropertyType != typeof(bool) && property.Name != nameof(Message.MessageType));

    static IEnumerable<PropertyInfo> PresentFields(Message message) => Fields(message).Where(field =>
        field.GetValue(message) is not (null or IList { Count: 0 })
        && message.GetType().GetProperty($"{field.Name}Specified")?.GetValue(message) is not false);

    Message Fill(Message message, Recipe recipe, int depth)
    {
        foreach (var field in Fields(message))
        {
            if (depth > MaxDepth || (recipe.Flaw == Flaw.Mixed && random.Next(recipe.Rarity) == 0)) continue;
            var type = field.PropertyType;
            if (type.IsGenericType) ((IList)field.GetValue(message)!).Add(Value(field.Name, type.GenericTypeArguments[0]));
            else field.SetValue(message, Value(field.Name, type));
        }
        return message;

        object Value(string name, Type type) => type.IsSubclassOf(typeof(Message))
            ? Fill((Message)Activator.CreateInstance(type)!, recipe, depth + 1)
            : Scalar(name, type, recipe);
    }

    object Scalar(string name, Type type, Recipe recipe)
    {
        var (flaw, uids, rarity) = recipe;
        if (actorFields.Contains(name)) return Convert.ChangeType(uids[random.Next(uids.Length)], type, null);
        if (type.IsEnum) return Enum.ToObject(type, Scalar(name, typeof(int), recipe));
        var values = extremes[type];
        if (flaw != Flaw.Mixed) return values[flaw - Flaw.Zero];
        if (random.Next(rarity) == 0) return values[random.Next(values.Length)];
        if (samples.TryGetValue((name, type), out var known)) return known[random.Next(known.Count)];
        return name == "errCode" || !type.IsPrimitive ? values[0] : Convert.ChangeType(random.Next(1, 4), type, null);
    }

    /// <param name="Rarity">In a mixture, one field in this many is left out, and as many are extreme.</param>
    readonly record struct Recipe(Flaw Flaw, uint[] Uids, int Rarity);
}
