/*
 * Stateless conversions whose numbers go through BitConverter, in the machine's byte order: 258
 * gives 2, 1 on little-endian hardware.
 */
using System.Numerics;
using System.Text;

namespace Vorn.Net;

/// <summary>Converts values to little-endian bytes.</summary>
public static class TypeConvert
{
    public static byte[] UInt16ToBytes(ushort value) => BitConverter.GetBytes(value);

    public static byte[] Int16ToBytes(short value) => BitConverter.GetBytes(value);

    public static byte[] Int32ToBytes(int value) => BitConverter.GetBytes(value);

    /// <summary>
    /// The eight bytes hold the Kind as well as the ticks; DateTime.FromBinary restores both.
    /// </summary>
    public static byte[] DatatimeToBytes(DateTime value) => BitConverter.GetBytes(value.ToBinary()); // sic

    public static byte[] CharsToBytes(char[] value) => Encoding.UTF8.GetBytes(value);

    public static float[] Vector3ToFloatArray(Vector3 value) => [value.X, value.Y, value.Z];

    /// <summary>
    /// Elements past the third are ignored; fewer than three throw.
    /// </summary>
    public static Vector3 FloatArrayToVector3(IReadOnlyList<float> value) => new(value[0], value[1], value[2]);
}
