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

/// <summary>One way to use a marked member. It holds only texts, so that the compiler sees when nothing has changed.</summary>
/// <param name="Class">With its namespace.</param>
/// <param name="Condition">True in C# when the arguments on the stack fit.</param>
/// <param name="Body">The C# statements that do it, up to the return of the number of results.</param>
/// <param name="Problem">Why scripts can't use it; empty when they can.</param>
sealed record BoundMember(
    string Class, MemberKind Kind, string Name, int Parameters, string Condition, string Body, string Problem)
{
    const char Parting = '\f';

    readonly string bases = "", callbacks = "";

    /// <summary>The classes above it, the nearest first.</summary>
    public string[] Bases { get => Part(bases); init => bases = Join(value); }

    /// <summary>C# methods that make delegates out of the script functions that it takes.</summary>
    public string[] Callbacks { get => Part(callbacks); init => callbacks = Join(value); }

    static string Join(string[] texts) => string.Join(Parting.ToString(), texts);

    static string[] Part(string texts) => texts.Split([Parting], StringSplitOptions.RemoveEmptyEntries);
}
