/*
 * Generates the C# message code and the merged script descriptors from a compiled descriptor set,
 * and returns 1 for wrong arguments or a schema that the generator doesn't support.
 */
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Vorn.Schemas;

if (args is not [var schemas, var codeFolder, var scriptDescriptors])
{
    Console.Error.WriteLine("Usage: Schemas DESCRIPTOR-SET CODE-FOLDER SCRIPT-DESCRIPTORS");
    return 1;
}

var files = FileDescriptorSet.Parser.ParseFrom(File.ReadAllBytes(schemas)).File;
try
{
    var writer = new CodeWriter();
    // ToDictionary runs the writer on every file at once, so WriteList comes after them all.
    // "a/b.proto" becomes "a.b.cs".
    var code = files.ToDictionary(file => Path.ChangeExtension(file.Name, "cs").Replace('/', '.'), writer.Write);
    code.Add("MessageTypes.cs", writer.WriteList());
    Output.ReplaceFolder(codeFolder, code);
    Output.Replace(scriptDescriptors, DescriptorMerger.Merge(files).ToByteArray());
    return 0;
}
catch (SchemaException e)
{
    // MSBuild's canonical error format, so that the build shows the file name.
    Console.Error.WriteLine($"{e.File}: error VORN1: {e.Message}");
    return 1;
}
