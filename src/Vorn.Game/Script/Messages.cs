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
        var runtime = LuaManager.Instance.Runtime ?? throw new ScriptError("The scripts don't run.");
        var found = MessageCodec.Decode<DescriptorSet>(descriptors.Data).file
            .SelectMany(static file => file.messageType.Select(message => ($".{file.package}.{message.name}", message))).ToList();
        var byFullName = found.ToDictionary(static one => one.Item1, static _ => new MessageLayout());
        foreach (var (name, message) in found)
        {
            byFullName[name].Fill(message, runtime, full => byFullName.TryGetValue(full, out var layout)
                ? layout
                : throw new ScriptError($"There is no description of {full}."));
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
            throw new ScriptError($"This is no {stack.Text(1)}: {e.Message}.");
        }
    }

    /// <summary>Lua: Messages.Encode("Name", table) returns a buffer.</summary>
    public static int Encode(ScriptStack stack)
    {
        var table = Find(stack);
        if (stack.Count < 2 || !stack.IsTable(2)) throw new ScriptError("A message is made of a table.");
        if (stack.IsNil(2)) stack.PushTable();
        else stack.PushCopy(2);
        var bytes = new ByteArray(MessageCodec.Encode(table));
        stack.Push((object)bytes);
        return 1;
    }

    static MessageTable Find(ScriptStack stack)
    {
        var name = stack.Text(1) ?? "";
        if (!Layouts.TryGetValue(name, out var layout)) throw new ScriptError($"There is no message '{name}'.");
        layout.Table.Stack = stack;
        return layout.Table;
    }

    sealed class Registry
    {
        public readonly Dictionary<string, MessageLayout> Layouts = [];
    }
}
