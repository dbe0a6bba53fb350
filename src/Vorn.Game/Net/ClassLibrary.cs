using Vorn.Core;
using Vorn.Protocol;

namespace Vorn.Net;

/// <summary>
/// The pool of idle messages. Every object that is decoded comes from it; only classes with a recycler ever go back.
/// </summary>
public static class ClassLibrary
{
    public static MessagePool InsPool => Shared.Of<MessagePool>();

    /// <summary>The oldest idle object of the class, or a new one.</summary>
    public static Message TryGetInstance(MessageType type) => InsPool.Take(type);

    /// <summary>Takes an object that has been reset and that nobody else holds: a recycler sees to both.</summary>
    public static void RecycleInstance(Message? instance)
    {
        if (instance is not null) InsPool.Add(instance);
    }
}
