using Vorn.Core;
using Vorn.Protocol;

namespace Vorn.Net;

/// <summary>
/// The message object pool. Every decoded object is taken from it; only classes with a <see cref="Dealer{T}"/> are returned.
/// </summary>
public static class ClassLibrary
{
    public static MessagePool InsPool => Shared.Of<MessagePool>();

    /// <summary>Returns the oldest pooled object of the type, or a new object.</summary>
    public static Message TryGetInstance(MessageType type) => InsPool.Take(type);

    /// <summary>The object must already be reset and have no other references; a Dealer ensures both.</summary>
    public static void RecycleInstance(Message? instance)
    {
        if (instance is not null) InsPool.Add(instance);
    }
}
