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
/// <param name="Bases">The classes above it, the nearest first, with a semicolon behind each.</param>
/// <param name="Condition">True in C# when the arguments on the stack fit; empty for always.</param>
/// <param name="Body">The C# statements that do it, up to the return of the number of results.</param>
/// <param name="Problem">Why scripts can't use it; empty when they can.</param>
sealed record BoundMember(
    string Class, string Bases, MemberKind Kind, string Name, int Parameters, string Condition, string Body, string Callbacks, string Problem);
