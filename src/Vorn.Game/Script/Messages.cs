/*
 * Gives Lua a codec for messages known only by descriptors. Load must run first; it builds a
 * layout for each message and registers it by name. Decode and Encode take their arguments from
 * stack positions 1 and 2, let Find prepare the layout's MessageTable, and run MessageCodec with
 * it. They return the number of results for Lua, which is 1.
 */
using CusProtobuf;
using Vorn.Protocol;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// Converts between Lua tables and encoded messages, using the descriptors in "pb/messages". Absent fields read as their
/// default values.
/// </summary>
[ForScripts]
public static class Messages
{
    static Dictionary<string, MessageLayout> Layouts => Shared.Of<Registry>().Layouts;

    /// <summary>Loads message descriptors, replacing earlier ones of the same names.</summary>
    public static void Load(ByteArray descriptors)
    {
        // Needed because Fill interns names and creates the default tables in this runtime.
        var runtime = LuaManager.Instance.Runtime ?? throw new ScriptError("The Lua runtime is not running.");
        var found = MessageCodec.Decode<DescriptorSet>(descriptors.Data).file
            .SelectMany(static file => file.messageType.Select(message => (Name: $".{file.package}.{message.name}", message)))
            .ToList();
        // All layouts exist before any is filled, so a field can refer to a later message or to
        // its own.
        var byFullName = found.ToDictionary(static entry => entry.Name, static _ => new MessageLayout());
        foreach (var (name, message) in found)
        {
            // Types are looked up only among the descriptors of this call, so a set must contain
            // every message that its fields use.
            byFullName[name].Fill(message, runtime, full => byFullName.TryGetValue(full, out var layout)
                ? layout
                : throw new ScriptError($"There is no descriptor for {full}."));
            // Registered without the package: ".game.Login" becomes "Login", so of two equal short
            // names the later one wins.
            Layouts[message.name ?? ""] = byFullName[name];
        }
    }

    /// <summary>Returns a message's protocol id.</summary>
    public static int IdOf(string name) =>
        Enum.TryParse<EProtocol>(name, out var id) ? (int)id : throw new ScriptError($"There is no message '{name}'.");

    /// <summary>Lua: Messages.Decode("Name", buffer) returns a table.</summary>
    public static int Decode(ScriptStack stack)
    {
        var (table, bytes) = (Find(stack), stack.Object<ByteArray>(2));
        try
        {
            MessageCodec.Decode(bytes?.Data, table);
            return 1;
        }
        catch (BrokenMessageException e)
        {
            // Converted to the exception type that LuaManager.Guard catches and logs.
            throw new ScriptError($"Malformed {stack.Text(1)}: {e.Message}.");
        }
    }

    /// <summary>Lua: Messages.Encode("Name", table) returns a buffer.</summary>
    public static int Encode(ScriptStack stack)
    {
        var table = Find(stack);
        if (stack.Count < 2 || !stack.IsTable(2)) throw new ScriptError("The message to encode must be a table.");
        if (stack.IsNil(2)) stack.PushTable();
        else stack.PushCopy(2);
        var bytes = new ByteArray(MessageCodec.Encode(table));
        stack.Push((object)bytes);
        // Lua takes only the top value, the buffer; the table beneath it is dropped.
        return 1;
    }

    static MessageTable Find(ScriptStack stack)
    {
        var name = stack.Text(1) ?? "";
        if (!Layouts.TryGetValue(name, out var layout)) throw new ScriptError($"There is no message '{name}'.");
        // The table is shared by all calls for this layout, so it must be pointed at the current
        // stack.
        layout.Table.Stack = stack;
        return layout.Table;
    }

    sealed class Registry
    {
        public readonly Dictionary<string, MessageLayout> Layouts = [];
    }
}
