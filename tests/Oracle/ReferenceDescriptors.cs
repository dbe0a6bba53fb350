using Google.Protobuf;
using Google.Protobuf.Reflection;

namespace Vorn.Oracle;

/// <summary>Google.Protobuf's descriptors of the game's messages, generated from the same schemas.</summary>
public static class ReferenceDescriptors
{
    public static MessageDescriptor Find(string name) =>
        CusProtobuf.CusProtobufReflection.Descriptor.FindTypeByName<MessageDescriptor>(name);
}
