using System.Collections;
using System.Text.Json;
using System.Text.Json.Serialization;
using Vorn.Protocol;

namespace Vorn.Packing;

/// <summary>A configuration table: a list of rows, in a file named like their class in lower case.</summary>
sealed class Table(Source source) : Output($"{source.Id}.bytes", [source])
{
    public const string Kind = "table.json";

    static readonly JsonSerializerOptions Strict = new() { UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow };

    public override byte[] Make(PackContext context) => context.Try(source, Encode) ?? [];

    byte[] Encode()
    {
        var type = typeof(Message).Assembly.GetType($"CusProtobuf.{source.Name}_Assemble", throwOnError: false, ignoreCase: true);
        if (type == null) throw new SourceException($"There is no table '{source.Name}'.");
        var table = (Message)Activator.CreateInstance(type)!;
        var rows = (IList)type.GetProperties().Single(static member => member.PropertyType.IsGenericType).GetValue(table)!;
        var read = (IList?)JsonSerializer.Deserialize(JsonSource.Plain(source), rows.GetType(), Strict);
        foreach (var row in read ?? throw new SourceException("A table is a list of rows.")) rows.Add(row);
        return MessageCodec.Encode(table);
    }
}
