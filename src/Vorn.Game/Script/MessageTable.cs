/*
 * Decodes a message into a Lua table, or encodes one from it, working on the Lua stack.
 * ReadMembers pushes a new table, stores each field in it and leaves it on top; WriteMembers
 * expects its table on top and leaves it there. Nested records recurse through TableOf, which
 * returns the shared instance of their layout. Every helper must therefore leave the stack
 * balanced, since positions are relative to the top.
 */
using Vorn.Protocol;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// Adapts the Lua table on top of the stack to the message codec. It does at run time, from a layout, what generated code
/// does for a message class.
/// </summary>
sealed class MessageTable(MessageLayout layout) : Message
{
    /// <summary>
    /// Scratch space for one run of a repeated number field. The run is copied to the Lua list
    /// before anything else is read, so nested records can share it.
    /// </summary>
    readonly List<long> numbers = [];

    public override MessageType MessageType => throw new NotSupportedException("A Lua table has no message class.");

    /// <summary>Must be set before each use; nested messages inherit it.</summary>
    public ScriptStack Stack { get; set; }

    /// <summary>Pushes the decoded table. Repeated fields and required records are always present, even if empty.</summary>
    protected override int ReadMembers(ref MessageReader reader, int offset)
    {
        reader.CountRecord();
        PushEmpty();
        offset = reader.ReadTag(offset, out var tag);
        // Each read call also yields the tag that follows its value; 0 ends the record.
        while (tag != 0)
        {
            // The lookup uses the number alone, because the wire type may differ: an Int32 list
            // with number 4 has Tag 32, but arrives packed as 34, and 34 >> 3 is still 4.
            var member = layout.Find(tag >> 3);
            // Repeated numbers may also use packed encoding.
            var isPacked = member is { IsList: true } && (tag & 7) == 2 && (member.Tag & 7) == 0;
            if (member == null) offset = reader.KeepUnknown(offset, this, declared: false, ref tag);
            else if (member.Tag != tag && !isPacked) offset = reader.KeepUnknown(offset, this, declared: true, ref tag);
            else if (member.IsList) offset = ReadElements(ref reader, offset, member, ref tag);
            else offset = ReadMember(ref reader, offset, member, out tag);
        }
        // Only after the last tag is it known which required records were absent.
        AddMissingRecords(depth: 0);
        // The instance is reused for the next message of this layout. ResetMembers doesn't use the
        // pool, hence the null.
        Reset(null!);
        return offset;
    }

    /// <summary>Writes the fields in reverse order, as the writer requires.</summary>
    protected override void WriteMembers(ref MessageWriter writer)
    {
        // Nested records keep their parents' values on the stack, so each level reserves its own
        // room.
        Stack.MakeRoom(10);
        for (var i = layout.Members.Count - 1; i >= 0; i--)
        {
            var member = layout.Members[i];
            Stack.Push(member.Name);
            Stack.Get(-2);
            if (member.IsList) WriteElements(ref writer, member);
            else if (!Stack.IsNil(-1)) Write(ref writer, member);
            else if (member.IsRequired) WriteDefault(ref writer, member);
            Stack.Pop();
        }
    }

    /// <summary>
    /// Nothing to do: the decoded fields are in the Lua table, and numbers is cleared before each
    /// use.
    /// </summary>
    protected override void ResetMembers(MessagePool pool) { }

    void PushEmpty()
    {
        // Two bytes of a message can make a table of two kilobytes.
        if (Stack.IsMemoryExhausted()) throw new BrokenMessageException("it doesn't fit in the scripts' memory");
        Stack.MakeRoom(10);
        Stack.PushTable(0, layout.Members.Count);
        foreach (var member in layout.Members)
        {
            // Each table gets its own empty lists, which ReadElements relies on when it appends.
            if (!member.IsList) continue;
            Stack.Push(member.Name);
            Stack.PushTable();
            Stack.Set(-3);
        }
        Stack.Push(layout.Defaults!);
        Stack.SetMetatable(-2);
    }

    void AddMissingRecords(int depth)
    {
        // If A requires B and B requires A, filling in would never end; the depth limit turns that
        // into an error.
        if (depth > MessageCodec.MaxDepth) throw new BrokenMessageException("a record requires itself");
        foreach (var member in layout.Members)
        {
            if (member is not { Kind: MemberKind.Record, IsRequired: true }) continue;
            Stack.Push(member.Name);
            Stack.Get(-2);
            // Records have no entry in Defaults, so nil does mean that the field is absent.
            var isMissing = Stack.IsNil(-1);
            Stack.Pop();
            if (!isMissing) continue;
            Stack.Push(member.Name);
            var record = TableOf(member);
            record.PushEmpty();
            // The new record is empty, so its own required records are missing too. Records that
            // were read from the message have already done this in their own ReadMembers.
            record.AddMissingRecords(depth + 1);
            Stack.Set(-3);
        }
    }

    int ReadMember(ref MessageReader reader, int offset, MessageMember member, out uint tag)
    {
        // The key goes below the value, as Set(-3) needs. If a field occurs twice, the later value
        // replaces the earlier one.
        Stack.Push(member.Name);
        offset = ReadValue(ref reader, offset, member, out tag);
        Stack.Set(-3);
        return offset;
    }

    int ReadElements(ref MessageReader reader, int offset, MessageMember member, ref uint tag)
    {
        Stack.Push(member.Name);
        Stack.Get(-2);
        // A list may arrive in several runs, so elements are appended: with two present, a run of
        // three fills positions 3 to 5.
        var count = Stack.LengthOf(-1);
        if ((member.Tag & 7) == 0)
        {
            numbers.Clear();
            offset = reader.ReadNumbers(offset, numbers, ref tag);
            foreach (var number in numbers)
            {
                // The numbers were read as 64 bits and are cut to the field's width: 4294967295
                // becomes -1 for Int32, and -1 becomes 4294967295 for UInt32.
                Stack.Push(member.Kind switch
                {
                    MemberKind.Int32 => (int)number,
                    MemberKind.UInt32 => (uint)number,
                    _ => number,
                });
                Stack.SetElement(-2, ++count);
            }
        }
        else
        {
            offset = ReadValue(ref reader, offset, member, out tag);
            Stack.SetElement(-2, count + 1);
        }
        Stack.Pop();
        return offset;
    }

    /// <summary>Reads one value and pushes it onto the stack.</summary>
    int ReadValue(ref MessageReader reader, int offset, MessageMember member, out uint tag)
    {
        switch (member.Kind)
        {
            case MemberKind.Int32:
                offset = reader.ReadNumber(offset, out int number, out tag);
                Stack.Push((long)number);
                return offset;
            case MemberKind.UInt32:
                offset = reader.ReadNumber(offset, out uint unsignedValue, out tag);
                Stack.Push((long)unsignedValue);
                return offset;
            case MemberKind.Float:
                offset = reader.ReadFixed(offset, out float single, out tag);
                Stack.Push((double)single);
                return offset;
            case MemberKind.Double:
                offset = reader.ReadFixed(offset, out double doubleValue, out tag);
                Stack.Push(doubleValue);
                return offset;
            case MemberKind.Text:
                offset = reader.ReadString(offset, out var text, out tag);
                Stack.Push(text);
                return offset;
            case MemberKind.Bytes:
                offset = reader.ReadBytes(offset, out var bytes, out tag);
                var buffer = new ByteArray(bytes);
                Stack.Push((object)buffer);
                return offset;
            case MemberKind.Record:
                // Nothing is pushed here, because the nested ReadMembers leaves its table on the
                // stack.
                return reader.ReadRecord(offset, TableOf(member), out tag);
            default:
                // Also used for UInt64, whose values above long.MaxValue appear in Lua as negative
                // numbers.
                offset = reader.ReadNumber(offset, out long longValue, out tag);
                Stack.Push(longValue);
                return offset;
        }
    }

    void WriteElements(ref MessageWriter writer, MessageMember member)
    {
        if (Stack.IsNil(-1)) return;
        // Last element first, because the writer works backwards; the list then reads in its
        // proper order.
        for (var i = Stack.LengthOfList(-1); i > 0; i--)
        {
            Stack.GetElement(-1, i);
            Write(ref writer, member);
            Stack.Pop();
        }
    }

    void WriteDefault(ref MessageWriter writer, MessageMember member)
    {
        // An empty table is enough for a record: writing it comes back here for each required
        // field that it lacks.
        if (member.Kind == MemberKind.Record) Stack.PushTable();
        else member.PushDefault(Stack);
        Write(ref writer, member);
        Stack.Pop();
    }

    /// <summary>Writes the value on top of the stack.</summary>
    void Write(ref MessageWriter writer, MessageMember member)
    {
        switch (member.Kind)
        {
            case MemberKind.Float: writer.Write(member.Tag, (float)Stack.Number(-1)); break;
            case MemberKind.Double: writer.Write(member.Tag, Stack.Number(-1)); break;
            case MemberKind.Text: writer.Write(member.Tag, Stack.Text(-1)); break;
            case MemberKind.Bytes: writer.Write(member.Tag, Stack.Object<ByteArray>(-1)?.Data); break;
            case MemberKind.Int32: writer.Write(member.Tag, (int)Stack.Integer(-1)); break;
            case MemberKind.UInt32: writer.Write(member.Tag, (uint)Stack.Integer(-1)); break;
            // This case must precede the general one, as the nested WriteMembers indexes whatever
            // is on top of the stack.
            case MemberKind.Record when !Stack.IsTable(-1): throw new ScriptError("A record must be a table.");
            case MemberKind.Record: writer.Write(member.Tag, TableOf(member)); break;
            default: writer.Write(member.Tag, Stack.Integer(-1)); break;
        }
    }

    MessageTable TableOf(MessageMember member)
    {
        var table = member.Layout.Table;
        // Layouts share one instance each, so the stack is set again before every nested use.
        table.Stack = Stack;
        return table;
    }
}
