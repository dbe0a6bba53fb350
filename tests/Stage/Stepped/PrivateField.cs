using System.Reflection;

// In the root namespace, because tests/Game compiles this file too.
namespace Vorn;

/// <summary>Reads tables and queues that the game and the server never list, and so have no accessors.</summary>
static class PrivateField
{
    /// <summary>Returns the owner's only private field of the type.</summary>
    public static T Of<T>(object owner, Type? declarer = null) => (T)(declarer ?? owner.GetType())
        .GetFields(BindingFlags.Instance | BindingFlags.NonPublic)
        .Single(static field => field.FieldType == typeof(T))
        .GetValue(owner)!;
}
