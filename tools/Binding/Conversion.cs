using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Vorn.Binding;

/// <summary>Knows for each type how a value of it is read from the stack, tested, and put there. "s" is the stack.</summary>
sealed class Conversion
{
    static readonly SymbolDisplayFormat Full = SymbolDisplayFormat.FullyQualifiedFormat;

    /// <summary>C# methods that make delegates out of script functions, by their names.</summary>
    public SortedDictionary<string, string> Callbacks { get; } = [];

    public string Problem { get; private set; } = "";

    public static string NameOf(ITypeSymbol type) => type.ToDisplayString(Full);

    public string Read(ITypeSymbol type, string place)
    {
        var name = NameOf(type);
        if (type is INamedTypeSymbol { OriginalDefinition.SpecialType: SpecialType.System_Nullable_T } nullable)
        {
            return $"(s.IsNil({place}) ? default({name}) : {Read(nullable.TypeArguments[0], place)})";
        }
        if (type.TypeKind == TypeKind.Enum || IsInteger(type)) return $"({name})s.Integer({place})";
        if (type.TypeKind == TypeKind.Delegate) return $"{AddCallback((INamedTypeSymbol)type)}(s.Function({place}))";
        if (ElementOf(type) is { } element)
        {
            var array = $"s.Array({place}, static (s, i) => {Read(element, "i")})";
            return type is IArrayTypeSymbol ? array : $"ToList({array})";
        }
        switch (type.SpecialType)
        {
            case SpecialType.System_Single or SpecialType.System_Double: return $"({name})s.Number({place})";
            case SpecialType.System_Boolean: return $"s.Bool({place})";
            case SpecialType.System_String: return $"s.Text({place})";
            case SpecialType.System_Object: return $"s.Any({place})";
        }
        switch (name)
        {
            case "global::System.Numerics.Vector2": return $"s.Vector2({place})";
            case "global::System.Numerics.Vector3": return $"s.Vector3({place})";
            case "global::Vorn.Engine.Color": return $"ToColor(s.Color({place}))";
            case "global::System.Collections.Generic.Dictionary<string, string>": return $"s.Texts({place})";
            case "global::Vorn.Script.ScriptTable": return $"s.Table({place})";
            case "global::Vorn.Script.ScriptFunction": return $"s.Function({place})";
        }
        if (type.IsReferenceType && type.TypeKind != TypeKind.TypeParameter) return $"s.Object<{name}>({place})";
        // A value record travels in a box.
        if (type.IsValueType && !type.IsRefLikeType) return $"({name})s.Any({place})";
        Problem = $"no script value can become a {name}";
        return "default";
    }

    /// <summary>Whether an argument could be meant for the type.</summary>
    public static string Fits(ITypeSymbol type, string place)
    {
        if (type.TypeKind == TypeKind.Enum || IsInteger(type)) return $"s.IsNumber({place})";
        if (type.TypeKind == TypeKind.Delegate) return $"s.IsFunction({place})";
        if (ElementOf(type) != null) return $"s.IsTable({place})";
        return type.SpecialType switch
        {
            SpecialType.System_Single or SpecialType.System_Double => $"s.IsNumber({place})",
            SpecialType.System_Boolean => $"s.IsBool({place})",
            SpecialType.System_String => $"s.IsText({place})",
            SpecialType.System_Object => "true",
            _ => NameOf(type) switch
            {
                "global::System.Numerics.Vector2" or "global::System.Numerics.Vector3" or "global::Vorn.Engine.Color"
                    or "global::Vorn.Script.ScriptTable" or "global::System.Collections.Generic.Dictionary<string, string>"
                    => $"s.IsTable({place})",
                "global::Vorn.Script.ScriptFunction" => $"s.IsFunction({place})",
                _ when type.IsReferenceType => $"s.Is<{NameOf(type)}>({place})",
                _ => "true",
            },
        };
    }

    public string Push(ITypeSymbol type, string value)
    {
        if (type.IsRefLikeType) Problem = $"a {NameOf(type)} can't be given to scripts";
        if (type.TypeKind == TypeKind.Enum || IsInteger(type)) return $"s.Push((long){value});";
        if (type.SpecialType is SpecialType.System_Single or SpecialType.System_Double) return $"s.Push((double){value});";
        if (type.SpecialType is SpecialType.System_Boolean or SpecialType.System_String) return $"s.Push({value});";
        return NameOf(type) switch
        {
            "global::System.Numerics.Vector2" or "global::System.Numerics.Vector3" => $"s.Push({value});",
            "global::Vorn.Engine.Rect" => $"{{ var area = {value}; s.PushArea(area.X, area.Y, area.Width, area.Height); }}",
            _ => $"s.Push((object){value});",
        };
    }

    /// <summary>Two methods: one calls a script function as the delegate is called, one makes the delegate of it.</summary>
    /// <returns>The name of the second.</returns>
    public string AddCallback(INamedTypeSymbol type)
    {
        var written = type.ToDisplayString(SymbolDisplayFormat.MinimallyQualifiedFormat).Replace(" ", "");
        var letters = written.Select(static letter => char.IsLetterOrDigit(letter) ? letter : '_');
        var name = "To" + string.Concat(letters).TrimEnd('_');
        if (Callbacks.ContainsKey(name)) return name;
        // Known before it is written: a delegate may take others of its own kind.
        Callbacks[name] = "";

        var invoke = type.DelegateInvokeMethod!;
        var result = invoke.ReturnsVoid ? "void" : NameOf(invoke.ReturnType);
        var parameters = string.Concat(invoke.Parameters.Select((one, i) => $", {NameOf(one.Type)} a{i}"));
        var pushes = string.Join(" ", invoke.Parameters.Select((one, i) => Push(one.Type, $"a{i}")));
        var count = invoke.Parameters.Length;
        // Numbers are what most callbacks give, and reading one can't fail: so they spare themselves the slower way below.
        var shortWay = Fits(invoke.ReturnType, "-1") == "s.IsNumber(-1)"
            ? $"if (s.IsNumber(-1)) {{ var number = {Read(invoke.ReturnType, "-1")}; "
                + "ScriptFunction.DropResult(s); return number; }"
            : "";
        var body = invoke.ReturnsVoid
            ? $"if (function.Begin(out var s)) {{ {pushes} function.Run(s, {count}, 0); }}"
            : $$"""
            if (!function.Begin(out var s)) return default;
                {{pushes}}
                if (!function.Run(s, {{count}}, 1)) return default;
                {{shortWay}}
                try { return {{Read(invoke.ReturnType, "-1")}}; }
                catch (ScriptError e) { function.Refuse(e); return default; }
                finally { ScriptFunction.DropResult(s); }
            """;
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

    static bool IsInteger(ITypeSymbol type) => type.SpecialType is >= SpecialType.System_SByte and <= SpecialType.System_UInt64;

    static ITypeSymbol? ElementOf(ITypeSymbol type) => type switch
    {
        IArrayTypeSymbol array => array.ElementType,
        INamedTypeSymbol { Name: "List", TypeArguments.Length: 1 } list => list.TypeArguments[0],
        _ => null,
    };
}
