using Vorn.Engine.Headless;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>Builds packages that contain unencrypted table files.</summary>
static class TablePackage
{
    public static MemoryFiles With(params Message[] tables)
    {
        var package = new MemoryFiles("/package");
        foreach (var table in tables) package.Put(table);
        return package;
    }

    /// <param name="table">The row container; its class name determines the file name.</param>
    public static void Put(this MemoryFiles package, Message table) =>
        package.PutTable(table.GetType().Name.Replace("_Assemble", "").ToLowerInvariant(), MessageCodec.Encode(table));

    public static void PutTable(this MemoryFiles package, string name, byte[] content) =>
        package.Put($"assets/res/exlfile/{name}.bytes", content);
}
