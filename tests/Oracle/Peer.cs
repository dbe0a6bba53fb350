using Google.Protobuf;
using Google.Protobuf.Reflection;

namespace Vorn.Oracle;

/// <summary>The same messages as Google.Protobuf knows them, generated from the same schemas.</summary>
public static class Peer
{
    public static MessageDescriptor Find(string name) =>
        CusProtobuf.CusProtobufReflection.Descriptor.FindTypeByName<MessageDescriptor>(name);
}
