using System.Globalization;
using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

enum MemberKind
{
    Double = 1,
    Float = 2,
    Int64 = 3,
    UInt64 = 4,
    Int32 = 5,
    Text = 9,
    Record = 11,
    Bytes = 12,
    UInt32 = 13,
}

/// <summary>What a script's message has, by the description that came with the scripts.</summary>
sealed class MessageLayout
{
    readonly Dictionary<uint, MessageMember> byNumber = [];

    /// <summary>In the order of their numbers.</summary>
    public List<MessageMember> Members { get; } = [];

    /// <summary>A metatable through which members that didn't come read as their defaults.</summary>
    public ScriptTable? Defaults { get; private set; }

    /// <summary>One is enough: what it reads and writes lies on the scripts' stack.</summary>
    public MessageTable Table => field ??= new MessageTable(this);

    public MessageMember? Find(uint number) => byNumber.GetValueOrDefault(number);

    public void Fill(MessageDescriptor descriptor, ScriptRuntime runtime, Func<string, MessageLayout> find)
    {
        foreach (var field in descriptor.field.OrderBy(static field => field.number))
        {
            var record = field.typeName is { Length: > 0 } name ? find(name) : null;
            var member = new MessageMember(field, runtime.Keep(field.name ?? ""), record);
            Members.Add(member);
            byNumber.Add((uint)field.number, member);
        }
        Defaults = runtime.MakeTable(stack =>
        {
            stack.Push("__index");
            stack.PushTable(0, Members.Count);
            foreach (var member in Members)
            {
                if (member.IsList || member.Kind is MemberKind.Record or MemberKind.Bytes) continue;
                stack.Push(member.Name);
                member.PushDefault(stack);
                stack.Set(-3);
            }
            stack.Set(-3);
        });
    }
}

sealed class MessageMember(FieldDescriptor own, ScriptText name, MessageLayout? record)
{
    readonly string preset = own.defaultValue ?? "";

    public ScriptText Name => name;

    public MemberKind Kind { get; } = Enum.IsDefined((MemberKind)own.type)
        ? (MemberKind)own.type
        : throw new InvalidDataException($"'{own.name}' has a type that messages don't have.");

    public bool IsRequired => own.label == 2;

    public bool IsList => own.label == 3;

    /// <summary>Of a record.</summary>
    public MessageLayout Layout => record ?? throw new InvalidDataException($"'{own.name}' has no type.");

    /// <summary>Its number and its form, as they stand before its value.</summary>
    public uint Tag { get; } = ((uint)own.number << 3) | (MemberKind)own.type switch
    {
        MemberKind.Double => 1u,
        MemberKind.Float => 5u,
        MemberKind.Text or MemberKind.Record or MemberKind.Bytes => 2u,
        _ => 0u,
    };

    public void PushDefault(ScriptStack stack)
    {
        var format = CultureInfo.InvariantCulture;
        switch (Kind)
        {
            case MemberKind.Text: stack.Push(preset); break;
            case MemberKind.Bytes: stack.Push((object)new ByteArray()); break;
            case MemberKind.Float or MemberKind.Double: stack.Push(preset == "" ? 0.0 : double.Parse(preset, format)); break;
            case MemberKind.UInt64 when preset != "": stack.Push((long)ulong.Parse(preset, format)); break;
            default: stack.Push(preset == "" ? 0L : long.Parse(preset, format)); break;
        }
    }
}
