using System.Numerics;
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Net;

/// <summary>Encodes and decodes messages; decoded objects come from the pool. Main thread only.</summary>
public static class ProtobufTool
{
    public const int RECEIVE_BUFFER_LEN = MessageCodec.MaxLength;
    public const int SEND_BUFFER_LEN = MessageCodec.MaxLength;

    public static byte[] PSerialize(Message message) => MessageCodec.Encode(message);

    /// <exception cref="BrokenMessageException">The bytes are not a valid message of this type.</exception>
    public static T PDeserialize<T>(byte[] bytes) where T : Message, new()
    {
        var pool = ClassLibrary.InsPool;
        var message = (T)pool.Take(MessageType.Of<T>());
        MessageCodec.Decode(bytes, message, pool);
        return message;
    }

    public static Vector3 ChangePVector3ToVector3(PVector3 vector) => new(vector.x, vector.y, vector.z);

    public static PVector3 ChangeVector3ToPVector3(Vector3 vector) => new() { x = vector.X, y = vector.Y, z = vector.Z };

    /// <summary>Returns null if the vector is absent or not a number.</summary>
    internal static Vector3? ReadFinite(PVector3? vector) =>
        vector != null && ChangePVector3ToVector3(vector) is var value && float.IsFinite(value.LengthSquared()) ? value : null;
}
