using System;

namespace Vorn.Binding;

enum MemberKind
{
    Function,
    Getter,
    Setter,
    Method,
    Reader,
    Writer,
    Constructor,
    Value,
    Callback,
}

/// <summary>
/// One overload or accessor of a marked member. Arrays are stored as joined strings so that the record has value equality,
/// which the incremental generator needs for caching.
/// </summary>
/// <param name="Class">The fully qualified class name.</param>
/// <param name="Condition">A C# expression that is true when the arguments on the stack match this overload.</param>
/// <param name="Body">The wrapper's C# statements, which end by returning the number of results.</param>
/// <param name="Problem">Why the member can't be bound; empty if it can.</param>
sealed record BoundMember(
    string Class, MemberKind Kind, string Name, int Parameters, string Condition, string Body, string Problem)
{
    const char Separator = '\f';

    readonly string bases = "", callbacks = "";

    /// <summary>The base classes, nearest first.</summary>
    public string[] Bases { get => Split(bases); init => bases = Join(value); }

    /// <summary>Source of the helper methods that convert the member's script function arguments to delegates.</summary>
    public string[] Callbacks { get => Split(callbacks); init => callbacks = Join(value); }

    static string Join(string[] texts) => string.Join(Separator.ToString(), texts);

    static string[] Split(string texts) => texts.Split([Separator], StringSplitOptions.RemoveEmptyEntries);
}
