/*
 * Turns C# types into fragments of source text: Read gives an expression that fetches a value,
 * Fits one that tests it, and Push a statement that hands it to the script. MemberReader joins
 * these fragments into wrapper bodies. An instance gathers state for one bound member: AddCallback
 * fills Callbacks with helper methods, and Problem keeps the reason when a type can't cross. Both
 * must be read after the fragments are made. Fits changes neither, so it can be static.
 */
using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Vorn.Binding;

/// <summary>Emits C# that reads, type-checks and pushes script stack values. In the emitted code, "s" is the stack.</summary>
sealed class Conversion
{
    /// <summary>
    /// Names in this format start with "global::" but use keywords such as string. The name
    /// comparisons in Read, Fits and Push depend on exactly that spelling.
    /// </summary>
    static readonly SymbolDisplayFormat Full = SymbolDisplayFormat.FullyQualifiedFormat;

    /// <summary>Source of the helper methods that convert script functions to delegates, by method name.</summary>
    public SortedDictionary<string, string> Callbacks { get; } = [];

    /// <summary>
    /// Empty while all conversions have succeeded. A later failure replaces an earlier one, so one
    /// reason is reported per member.
    /// </summary>
    public string Problem { get; private set; } = "";

    public static string NameOf(ITypeSymbol type) => type.ToDisplayString(Full);

    /// <summary>
    /// The index is source text, not a number, because it may be a literal such as "2" or "-1", or
    /// the variable "i" inside an emitted lambda.
    /// </summary>
    public string Read(ITypeSymbol type, string index)
    {
        var name = NameOf(type);
        // Nil becomes null. For an int? at index 2 this emits "(s.IsNil(2) ? default(int?) :
        // (int)s.Integer(2))".
        if (type is INamedTypeSymbol { OriginalDefinition.SpecialType: SpecialType.System_Nullable_T } nullable)
        {
            return $"(s.IsNil({index}) ? default({name}) : {Read(nullable.TypeArguments[0], index)})";
        }
        if (type.TypeKind == TypeKind.Enum || IsInteger(type)) return $"({name})s.Integer({index})";
        if (type.TypeKind == TypeKind.Delegate) return $"{AddCallback((INamedTypeSymbol)type)}(s.Function({index}))";
        // Elements are converted by a nested Read, so arrays of arrays work too. An int[] at index
        // 2 becomes "s.Array(2, static (s, i) => (int)s.Integer(i))", and a List wraps that in
        // ToList.
        if (ElementOf(type) is { } element)
        {
            var array = $"s.Array({index}, static (s, i) => {Read(element, "i")})";
            return type is IArrayTypeSymbol ? array : $"ToList({array})";
        }
        switch (type.SpecialType)
        {
            case SpecialType.System_Single or SpecialType.System_Double: return $"({name})s.Number({index})";
            case SpecialType.System_Boolean: return $"s.Bool({index})";
            case SpecialType.System_String: return $"s.Text({index})";
            case SpecialType.System_Object: return $"s.Any({index})";
        }
        switch (name)
        {
            case "global::System.Numerics.Vector2": return $"s.Vector2({index})";
            case "global::System.Numerics.Vector3": return $"s.Vector3({index})";
            case "global::Vorn.Engine.Color": return $"ToColor(s.Color({index}))";
            case "global::System.Collections.Generic.Dictionary<string, string>": return $"s.Texts({index})";
            case "global::Vorn.Script.ScriptTable": return $"s.Table({index})";
            case "global::Vorn.Script.ScriptFunction": return $"s.Function({index})";
        }
        // This must follow the cases above, because strings, arrays, delegates and script tables
        // are reference types as well and need their own readers.
        if (type.IsReferenceType && type.TypeKind != TypeKind.TypeParameter) return $"s.Object<{name}>({index})";
        // Structs are passed boxed.
        if (type.IsValueType && !type.IsRefLikeType) return $"({name})s.Any({index})";
        // The returned text only lets the caller finish building the body. The recorded problem
        // later keeps that body out of the generated source.
        Problem = $"no script value can become a {name}";
        return "default";
    }

    /// <summary>Returns a C# expression that tests whether the stack value at the index matches the type.</summary>
    public static string Fits(ITypeSymbol type, string index)
    {
        if (type.TypeKind == TypeKind.Enum || IsInteger(type)) return $"s.IsNumber({index})";
        if (type.TypeKind == TypeKind.Delegate) return $"s.IsFunction({index})";
        if (ElementOf(type) != null) return $"s.IsTable({index})";
        // Value types without a case of their own, including nullable ones, give "true", so the
        // argument count and the other arguments have to tell such overloads apart.
        return type.SpecialType switch
        {
            SpecialType.System_Single or SpecialType.System_Double => $"s.IsNumber({index})",
            SpecialType.System_Boolean => $"s.IsBool({index})",
            SpecialType.System_String => $"s.IsText({index})",
            SpecialType.System_Object => "true",
            _ => NameOf(type) switch
            {
                "global::System.Numerics.Vector2" or "global::System.Numerics.Vector3" or "global::Vorn.Engine.Color"
                    or "global::Vorn.Script.ScriptTable" or "global::System.Collections.Generic.Dictionary<string, string>"
                    => $"s.IsTable({index})",
                "global::Vorn.Script.ScriptFunction" => $"s.IsFunction({index})",
                _ when type.IsReferenceType => $"s.Is<{NameOf(type)}>({index})",
                _ => "true",
            },
        };
    }

    public string Push(ITypeSymbol type, string value)
    {
        // A ref struct can't be boxed, so the cast to object below wouldn't compile. The method
        // still returns text, and Problem marks the member as unusable.
        if (type.IsRefLikeType) Problem = $"a {NameOf(type)} can't be given to scripts";
        if (type.TypeKind == TypeKind.Enum || IsInteger(type)) return $"s.Push((long){value});";
        if (type.SpecialType is SpecialType.System_Single or SpecialType.System_Double) return $"s.Push((double){value});";
        if (type.SpecialType is SpecialType.System_Boolean or SpecialType.System_String) return $"s.Push({value});";
        // The Rect case stores the value in a local first, because the value may be a method call
        // that must run once, not four times. Its braces keep the local's name from clashing when
        // several pushes share a body.
        return NameOf(type) switch
        {
            "global::System.Numerics.Vector2" or "global::System.Numerics.Vector3" => $"s.Push({value});",
            "global::Vorn.Engine.Rect" => $"{{ var area = {value}; s.PushArea(area.X, area.Y, area.Width, area.Height); }}",
            _ => $"s.Push((object){value});",
        };
    }

    /// <summary>Emits a method that calls a script function with the delegate's signature, and a delegate factory.</summary>
    /// <returns>The name of the factory method.</returns>
    public string AddCallback(INamedTypeSymbol type)
    {
        // Builds an identifier from the type's name: Action<int, string> becomes
        // "Action<int,string>", then "Action_int_string_", and finally "ToAction_int_string".
        var written = type.ToDisplayString(SymbolDisplayFormat.MinimallyQualifiedFormat).Replace(" ", "");
        var letters = written.Select(static letter => char.IsLetterOrDigit(letter) ? letter : '_');
        var name = "To" + string.Concat(letters).TrimEnd('_');
        if (Callbacks.ContainsKey(name)) return name;
        // Reserve the name first: the delegate type may refer to itself.
        Callbacks[name] = "";

        // For Func<int, bool> these are "bool", ", int a0", "s.Push((long)a0);" and 1. Each
        // parameter starts with a comma because the emitted method already has the script function
        // as its first.
        var invoke = type.DelegateInvokeMethod!;
        var result = invoke.ReturnsVoid ? "void" : NameOf(invoke.ReturnType);
        var parameters = string.Concat(invoke.Parameters.Select((param, i) => $", {NameOf(param.Type)} a{i}"));
        var pushes = string.Join(" ", invoke.Parameters.Select((param, i) => Push(param.Type, $"a{i}")));
        var count = invoke.Parameters.Length;
        // Fast path: most callbacks return a number, and reading one can't throw, so the try block below is skipped.
        var fastPath = Fits(invoke.ReturnType, "-1") == "s.IsNumber(-1)"
            ? $"if (s.IsNumber(-1)) {{ var number = {Read(invoke.ReturnType, "-1")}; "
                + "ScriptFunction.DropResult(s); return number; }"
            : "";
        // The last argument of Run is the number of results wanted. If the call can't begin or
        // fails, the delegate returns default. Otherwise the result at index -1 is read before
        // DropResult removes it, in the fast path as well as in the finally block.
        var body = invoke.ReturnsVoid
            ? $"if (function.Begin(out var s)) {{ {pushes} function.Run(s, {count}, 0); }}"
            : $$"""
            if (!function.Begin(out var s)) return default;
                {{pushes}}
                if (!function.Run(s, {{count}}, 1)) return default;
                {{fastPath}}
                try { return {{Read(invoke.ReturnType, "-1")}}; }
                catch (ScriptError e) { function.Refuse(e); return default; }
                finally { ScriptFunction.DropResult(s); }
            """;
        // The second method extends ScriptFunction, so "function.Name_Call" is a delegate already
        // bound to that function and has just the delegate's own parameters.
        Callbacks[name] =
            $$"""
            public static {{NameOf(type)}} {{name}}(ScriptFunction function) =>
                function is null ? null : function.{{name}}_Call;

            static {{result}} {{name}}_Call(this ScriptFunction function{{parameters}})
            {
                {{body}}
            }
            """;
        return name;
    }

    /// <summary>
    /// Relies on the order of SpecialType, where the eight integer types from SByte to UInt64 are
    /// adjacent. Char and Decimal lie just outside the range.
    /// </summary>
    static bool IsInteger(ITypeSymbol type) => type.SpecialType is >= SpecialType.System_SByte and <= SpecialType.System_UInt64;

    /// <summary>
    /// Null means that the type isn't a list, and Read and Fits then go on to their other cases.
    /// </summary>
    static ITypeSymbol? ElementOf(ITypeSymbol type) => type switch
    {
        IArrayTypeSymbol array => array.ElementType,
        INamedTypeSymbol { Name: "List", TypeArguments.Length: 1 } list => list.TypeArguments[0],
        _ => null,
    };
}
