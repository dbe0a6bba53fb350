using Google.Protobuf.Reflection;

namespace Vorn.Schemas;

/// <summary>
/// Makes one file of each package, so that a reader of the descriptors has no imports to follow and finds every
/// message by looking through one list.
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
