using Google.Protobuf.Reflection;

namespace Vorn.Schemas;

/// <summary>
/// Merges the files of each package into one, so that a reader of the descriptors needn't resolve imports and finds every
/// message in a single list.
/// </summary>
static class DescriptorMerger
{
    public static FileDescriptorSet Merge(IEnumerable<FileDescriptorProto> files)
    {
        var merged = new FileDescriptorSet();
        foreach (var package in files.GroupBy(file => file.Package))
        {
            var whole = new FileDescriptorProto { Name = $"{package.Key}.proto", Package = package.Key };
            foreach (var file in package)
            {
                whole.MessageType.Add(file.MessageType);
                whole.EnumType.Add(file.EnumType);
                whole.Options ??= file.Options;
            }
            merged.File.Add(whole);
        }
        return merged;
    }
}
