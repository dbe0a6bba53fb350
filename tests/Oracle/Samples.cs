using System.Collections;
using System.Reflection;
using Vorn.Protocol;

namespace Vorn.Oracle;

/// <summary>Fills messages through their public members. The values come from a function: null leaves a member as it is.</summary>
public sealed class Samples(Func<Type, object?> value)
{
    const int MaxDepth = 6;

    public T Fill<T>(T message, int depth = 0) where T : Message
    {
        foreach (var member in message.GetType().GetProperties(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly))
        {
            if (member.Name == nameof(Message.MessageType) || member.Name.EndsWith("Specified", StringComparison.Ordinal)) continue;
            if (member.GetValue(message) is IList list && list is not byte[])
            {
                var element = member.PropertyType.GetGenericArguments()[0];
                while (Make(element, depth) is { } item && list.Count < 3) list.Add(item);
            }
            else if (Make(member.PropertyType, depth) is { } made)
            {
                member.SetValue(message, made);
            }
        }
        return message;
    }

    object? Make(Type type, int depth)
    {
        if (!type.IsSubclassOf(typeof(Message))) return value(type);
        return depth < MaxDepth ? Fill((Message)Activator.CreateInstance(type)!, depth + 1) : null;
    }
}
