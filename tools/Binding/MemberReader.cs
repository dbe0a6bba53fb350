/*
 * Walks from a marked symbol to one BoundMember per overload, accessor or enum value, each holding
 * the C# source of its wrapper. Read splits a type into members, ReadMember picks a reader by the
 * kind of symbol, and the reader builds the text with a fresh Conversion. Make comes last, because
 * it takes over the problem and callbacks that the Conversion gathered meanwhile. An unusable
 * member is still returned with its Problem filled, so that BindingGenerator can report it.
 */
using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Vorn.Binding;

/// <summary>Converts a symbol marked [ForScripts] into its bound members.</summary>
static class MemberReader
{
    /// <summary>
    /// Enums and delegates are named types too, so their cases must precede the general one. A row
    /// is bound only through a method that is marked itself, not through one found in a marked
    /// class.
    /// </summary>
    public static IEnumerable<BoundMember> Read(ISymbol marked) => marked switch
    {
        INamedTypeSymbol { TypeKind: TypeKind.Enum } type => ReadEnum(type),
        INamedTypeSymbol { TypeKind: TypeKind.Delegate } type => [ReadDelegate(type)],
        INamedTypeSymbol type => type.GetMembers().Where(IsBindable).SelectMany(ReadMember),
        IMethodSymbol method => ReadMember(marked).Concat(ReadRow(method.ReturnType)),
        _ => ReadMember(marked),
    };

    /// <summary>
    /// Table row classes are generated and can't be marked. If a method returns a row or a list of rows, this binds the row's
    /// properties read-only.
    /// </summary>
    static IEnumerable<BoundMember> ReadRow(ITypeSymbol result)
    {
        var type = result is INamedTypeSymbol { Name: "List" } list ? list.TypeArguments[0] : result;
        // Only a direct subclass of Message counts as a row; other results give nothing.
        // Overridden properties are skipped because they belong to the base class's contract, not
        // to the row's columns.
        return type.BaseType?.ToDisplayString() == "Vorn.Protocol.Message"
            ? type.GetMembers().OfType<IPropertySymbol>().Where(static member => IsBindable(member) && !member.IsOverride)
                .SelectMany(static member => ReadValue(member, member.Type, canRead: true, canWrite: false))
            : [];
    }

    /// <summary>
    /// Leaves out nested types, overrides, and methods that are neither ordinary nor constructors,
    /// such as property accessors, which are reached through their property. An abstract class
    /// can't be created, so its constructors are dropped too.
    /// </summary>
    static bool IsBindable(ISymbol member) =>
        member.DeclaredAccessibility == Accessibility.Public && member is not INamedTypeSymbol
        && member is not IMethodSymbol { MethodKind: not (MethodKind.Ordinary or MethodKind.Constructor) }
        && member is not IMethodSymbol { IsOverride: true }
        && !(member is IMethodSymbol { MethodKind: MethodKind.Constructor } && member.ContainingType.IsAbstract);

    /// <summary>
    /// The ScriptStack case must come before the general method case, which would treat the stack
    /// as a script argument. An init-only setter counts as not writable, because wrappers assign
    /// after construction. Indexers and events reach the last case and are reported as errors.
    /// </summary>
    static IEnumerable<BoundMember> ReadMember(ISymbol member) => member switch
    {
        IMethodSymbol { Parameters.Length: 1 } method when method.Parameters[0].Type.Name == "ScriptStack" =>
            [ReadRawMethod(method)],
        IMethodSymbol method => [ReadMethod(method)],
        IPropertySymbol { IsIndexer: false } property => ReadValue(
            property, property.Type, property.GetMethod?.DeclaredAccessibility == Accessibility.Public,
            property.SetMethod is { IsInitOnly: false, DeclaredAccessibility: Accessibility.Public }),
        IFieldSymbol field => ReadValue(field, field.Type, true, !field.IsReadOnly && !field.IsConst),
        _ => [Make(member, MemberKind.Method, 0, "", "", new Conversion(), "this kind of member can't be bound")],
    };

    /// <summary>
    /// The body here is a bare expression such as "(long)global::Game.Color.Red", not statements
    /// with a return as for methods.
    /// </summary>
    static IEnumerable<BoundMember> ReadEnum(INamedTypeSymbol type) =>
        type.GetMembers().OfType<IFieldSymbol>().Select(member =>
            Make(member, MemberKind.Value, 0, "", $"(long){Conversion.NameOf(type)}.{member.Name}", new Conversion()));

    static BoundMember ReadDelegate(INamedTypeSymbol type)
    {
        // A delegate needs no wrapper of its own. The helper methods that AddCallback stores are
        // the whole result, so condition and body stay empty.
        var conversion = new Conversion();
        conversion.AddCallback(type);
        return Make(type, MemberKind.Callback, 0, "", "", conversion);
    }

    /// <summary>Binds a method that takes the ScriptStack itself and returns the number of results it pushed.</summary>
    static BoundMember ReadRawMethod(IMethodSymbol method)
    {
        var (kind, owner) = method.IsStatic
            ? (MemberKind.Function, Conversion.NameOf(method.ContainingType))
            : (MemberKind.Method, Self(method.ContainingType));
        // The method reads its own arguments and counts its own results, so the condition is
        // "true" and no push is added.
        return Make(method, kind, 0, "true", $"return {owner}.{method.Name}(s);", new Conversion());
    }

    static BoundMember ReadMethod(IMethodSymbol method)
    {
        // For a static int Add(int a, int b = 1) in class X, the body is
        // "s.Push((long)global::X.Add((int)s.Integer(1), (s.IsNil(2) ? (int)1 :
        // (int)s.Integer(2)))); return 1;".
        var conversion = new Conversion();
        var isConstructor = method.MethodKind == MethodKind.Constructor;
        var kind = isConstructor ? MemberKind.Constructor : method.IsStatic ? MemberKind.Function : MemberKind.Method;
        // Stack index 1 holds the instance for a method, and the class for a constructor.
        var first = kind == MemberKind.Function ? 1 : 2;
        var arguments = string.Join(", ", method.Parameters.Select((param, i) => ReadArgument(conversion, param, first + i)));
        var owner = Conversion.NameOf(method.ContainingType);
        var call = kind switch
        {
            MemberKind.Constructor => $"new {owner}({arguments})",
            MemberKind.Function => $"{owner}.{method.Name}({arguments})",
            _ => $"{Self(method.ContainingType)}.{method.Name}({arguments})",
        };
        // Roslyn reports constructors as returning void, yet the new object must be pushed, hence
        // the extra check.
        var body = method.ReturnsVoid && !isConstructor
            ? $"{call}; return 0;"
            : $"{conversion.Push(isConstructor ? method.ContainingType : method.ReturnType, call)} return 1;";

        var problem = method.IsGenericMethod ? "it is generic"
            : method.Parameters.Any(static param => param.RefKind != RefKind.None) ? "it has a ref, in or out parameter" : "";
        return Make(method, kind, method.Parameters.Length, Fits(method, first), body, conversion, problem);
    }

    /// <summary>Returns a C# expression that tests whether the arguments on the stack match this overload.</summary>
    /// <param name="first">The stack index of the first argument.</param>
    static string Fits(IMethodSymbol method, int first)
    {
        // For Add(int a, int b = 1) with first 1, this gives "s.Count >= 1 && s.Count <= 2 &&
        // s.IsNumber(1) && (s.IsNil(2) || s.IsNumber(2))". An instance method starts at 2, which
        // raises both limits by one for the instance.
        var needed = method.Parameters.Count(static param => !param.IsOptional);
        var tests = method.Parameters.Select((param, i) => param.IsOptional
            ? $"(s.IsNil({first + i}) || {Conversion.Fits(param.Type, $"{first + i}")})"
            : Conversion.Fits(param.Type, $"{first + i}"));
        return string.Join(" && ", tests
            .Prepend($"s.Count <= {first - 1 + method.Parameters.Length}").Prepend($"s.Count >= {first - 1 + needed}"));
    }

    static string ReadArgument(Conversion conversion, IParameterSymbol param, int index)
    {
        var read = conversion.Read(param.Type, $"{index}");
        if (!param.IsOptional) return read;
        // The cast restores the parameter's type, because FormatPrimitive writes 0.5f as 0.5 and
        // an enum default as its number. A null default value becomes "default".
        var value = param.ExplicitDefaultValue is { } given ? SymbolDisplay.FormatPrimitive(given, true, false) : "default";
        return $"(s.IsNil({index}) ? ({Conversion.NameOf(param.Type)}){value} : {read})";
    }

    /// <summary>
    /// Yields up to two members. Each has its own Conversion, so the callbacks needed for writing
    /// aren't attached to the reading side as well.
    /// </summary>
    static IEnumerable<BoundMember> ReadValue(ISymbol member, ITypeSymbol type, bool canRead, bool canWrite)
    {
        var owner = Conversion.NameOf(member.ContainingType);
        var value = (member.IsStatic ? owner : Self(member.ContainingType)) + "." + member.Name;
        if (canRead)
        {
            var conversion = new Conversion();
            var body = $"{conversion.Push(type, value)} return 1;";
            yield return Make(member, member.IsStatic ? MemberKind.Getter : MemberKind.Reader, 0, "", body, conversion);
        }
        if (canWrite)
        {
            var conversion = new Conversion();
            // The new value is at index 2 for static and instance members alike. A string property
            // Name of class X gives "s.Self<global::X>().Name = s.Text(2); return 0;".
            var body = $"{value} = {conversion.Read(type, "2")}; return 0;";
            yield return Make(member, member.IsStatic ? MemberKind.Setter : MemberKind.Writer, 0, "", body, conversion);
        }
    }

    /// <summary>Returns the C# expression for the instance. A struct is mutated inside the box that the script holds.</summary>
    static string Self(INamedTypeSymbol type) =>
        type.IsValueType ? $"Unsafe.Unbox<{Conversion.NameOf(type)}>(s.Self<object>())" : $"s.Self<{Conversion.NameOf(type)}>()";

    static BoundMember Make(
        ISymbol member, MemberKind kind, int parameters, string condition, string body, Conversion conversion,
        string problem = "")
    {
        // A marked delegate is itself the type, and its ContainingType would be null or an outer
        // class.
        var type = kind == MemberKind.Callback ? (INamedTypeSymbol)member : member.ContainingType;
        if (type.IsGenericType && kind != MemberKind.Callback) problem = "its class is generic";
        var bases = new List<string>();
        // Runs from the direct base up to object, which gives the nearest-first order that Bases
        // promises.
        for (var baseType = type.BaseType; baseType != null; baseType = baseType.BaseType) bases.Add(Conversion.NameOf(baseType));
        // A problem found by the caller, or a generic class, takes precedence over one from the
        // conversion.
        if (problem.Length == 0) problem = conversion.Problem;
        return new BoundMember(Conversion.NameOf(type), kind, member.Name, parameters, condition, body, problem)
        {
            Bases = [.. bases],
            Callbacks = [.. conversion.Callbacks.Values],
        };
    }
}
