/*
 * Turns message descriptors into the layouts by which MessageTable reads and writes Lua tables.
 * Fill creates a MessageMember for each field and keeps it both in a sorted list, for writing, and
 * by number, for reading. It then builds the Lua metatable with the default values. Nested fields
 * get their layout through the find callback, which may return one that isn't filled yet.
 */
using System.Globalization;
using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// The values are protobuf's own field type numbers, and descriptor.type is cast to them directly,
/// so they must not be renumbered. Types left out, such as bool (8), are rejected by MessageMember.
/// </summary>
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

/// <summary>The field layout of a message used from Lua, built from the descriptors shipped with the scripts.</summary>
sealed class MessageLayout
{
    readonly Dictionary<uint, MessageMember> byNumber = [];

    /// <summary>Sorted by field number.</summary>
    public List<MessageMember> Members { get; } = [];

    /// <summary>A metatable that supplies default values for absent fields.</summary>
    public ScriptTable? Defaults { get; private set; }

    /// <summary>One instance per layout suffices, because the data being read or written is on the Lua stack.</summary>
    public MessageTable Table => field ??= new MessageTable(this);

    public MessageMember? Find(uint number) => byNumber.GetValueOrDefault(number);

    /// <summary>
    /// Call once per instance: a field number that is already present makes byNumber.Add throw.
    /// </summary>
    public void Fill(MessageDescriptor descriptor, ScriptRuntime runtime, Func<string, MessageLayout> find)
    {
        foreach (var field in descriptor.field.OrderBy(static field => field.number))
        {
            var record = field.typeName is { Length: > 0 } name ? find(name) : null;
            var member = new MessageMember(field, runtime.Intern(field.name ?? ""), record);
            Members.Add(member);
            byNumber.Add((uint)field.number, member);
        }
        Defaults = runtime.MakeTable(stack =>
        {
            stack.Push("__index");
            stack.PushTable(0, Members.Count);
            foreach (var member in Members)
            {
                // These fields have no entry, so they read as nil when absent from the table. A
                // list, record or buffer placed here would be one object shared by all messages of
                // the layout.
                if (member.IsList || member.Kind is MemberKind.Record or MemberKind.Bytes) continue;
                stack.Push(member.Name);
                member.PushDefault(stack);
                stack.Set(-3);
            }
            stack.Set(-3);
        });
    }
}

/// <summary>
/// One field of a message. Its tag combines number and wire type: a Text field with number 3 has (3
/// &lt;&lt; 3) | 2 = 26.
/// </summary>
sealed class MessageMember(FieldDescriptor descriptor, ScriptText name, MessageLayout? record)
{
    readonly string defaultText = descriptor.defaultValue ?? "";

    public ScriptText Name => name;

    public MemberKind Kind { get; } = Enum.IsDefined((MemberKind)descriptor.type)
        ? (MemberKind)descriptor.type
        : throw new InvalidDataException($"'{descriptor.name}' has an unsupported field type.");

    public bool IsRequired => descriptor.label == 2;

    public bool IsList => descriptor.label == 3;

    /// <summary>The layout of a nested message field.</summary>
    public MessageLayout Layout => record ?? throw new InvalidDataException($"'{descriptor.name}' has no type.");

    /// <summary>The wire tag: field number and wire type.</summary>
    public uint Tag { get; } = ((uint)descriptor.number << 3) | (MemberKind)descriptor.type switch
    {
        MemberKind.Double => 1u,
        MemberKind.Float => 5u,
        MemberKind.Text or MemberKind.Record or MemberKind.Bytes => 2u,
        _ => 0u,
    };

    public void PushDefault(ScriptStack stack)
    {
        // Descriptors write numbers with a decimal point, whatever the device's language.
        var format = CultureInfo.InvariantCulture;
        switch (Kind)
        {
            case MemberKind.Text: stack.Push(defaultText); break;
            case MemberKind.Bytes: stack.Push((object)new ByteArray()); break;
            case MemberKind.Float or MemberKind.Double:
                stack.Push(defaultText == "" ? 0.0 : double.Parse(defaultText, format));
                break;
            // long.Parse would overflow above long.MaxValue. Lua integers are signed, so the bits
            // are kept: 18446744073709551615 becomes -1.
            case MemberKind.UInt64 when defaultText != "": stack.Push((long)ulong.Parse(defaultText, format)); break;
            default: stack.Push(defaultText == "" ? 0L : long.Parse(defaultText, format)); break;
        }
    }
}
