/*
 * Turns an AnimationClip into bytes and back, keeping no state between calls. Write and Read go
 * through the same fields in the same order, so a change to one needs its match in the other, and
 * data already written would no longer read correctly. Only the writer drops keys; the reader
 * takes what is there and throws InvalidDataException for a bad length, list count, key order or
 * rotation.
 */
using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// The bundle format of a clip, little-endian: length, loop flag, the transform tracks (path, position, rotation and scale
/// keys) and the toggle tracks (path, component, keys). Lists and strings start with a 7-bit encoded count. A key is its
/// time and value; a rotation is four 16-bit fractions.
/// </summary>
public static class ClipFormat
{
    /// <summary>Omits keys that repeat their neighbours, so callers may simply sample every frame.</summary>
    public static byte[] Write(AnimationClip clip)
    {
        using var data = new MemoryStream();
        using var writer = new BinaryWriter(data);
        writer.Write(clip.Length);
        writer.Write(clip.Loop);
        writer.Write7BitEncodedInt(clip.Transforms.Length);
        foreach (var track in clip.Transforms)
        {
            writer.Write(track.Path);
            WriteKeys(writer, track.Positions, WriteVector);
            WriteKeys(writer, track.Rotations, WriteRotation);
            WriteKeys(writer, track.Scales, WriteVector);
        }
        writer.Write7BitEncodedInt(clip.Toggles.Length);
        foreach (var track in clip.Toggles)
        {
            writer.Write(track.Path);
            writer.Write(track.Component);
            WriteKeys(writer, track.Keys, static (writer, value) => writer.Write(value));
        }
        return data.ToArray();
    }

    public static AnimationClip Read(byte[] data)
    {
        using var reader = new BinaryReader(new MemoryStream(data));
        var length = reader.ReadSingle();
        // NaN would pass a mere test for negative numbers. Zero is allowed; AnimatorState.Length
        // then substitutes 1.
        if (!float.IsFinite(length) || length < 0) throw new InvalidDataException("its length is invalid");
        // Initializers run in the order they are written, so the order of these members must
        // follow the order of the bytes.
        return new AnimationClip
        {
            Length = length,
            Loop = reader.ReadBoolean(),
            Transforms = ReadList(reader, ReadTransformTrack),
            Toggles = ReadList(reader, ReadToggleTrack),
        };
    }

    static void WriteKeys<T>(BinaryWriter writer, TrackKey<T>[] keys, Action<BinaryWriter, T> writeValue)
        where T : IEquatable<T>
    {
        // A key stays if it is the first, differs from the one before, or is the last before a
        // change. Values A, A, A, B, B keep keys 0, 2 and 3; without key 2, the time until which A
        // holds would be lost. Repeats at the track's end are dropped.
        var needed = keys.Where((_, index) => index == 0 || Changes(index) || Changes(index + 1)).ToArray();
        writer.Write7BitEncodedInt(needed.Length);
        foreach (var key in needed)
        {
            writer.Write(key.Time);
            writeValue(writer, key.Value);
        }

        bool Changes(int index) => index < keys.Length && !keys[index].Value.Equals(keys[index - 1].Value);
    }

    static void WriteVector(BinaryWriter writer, Vector3 value)
    {
        for (var i = 0; i < 3; i++) writer.Write(value[i]);
    }

    static void WriteRotation(BinaryWriter writer, Quaternion value)
    {
        // Unit length keeps each component within -1 to 1, so the product fits a short; 0.5
        // becomes 16384.
        var unit = Quaternion.Normalize(value);
        for (var i = 0; i < 4; i++) writer.Write((short)MathF.Round(unit[i] * short.MaxValue));
    }

    static TransformTrack ReadTransformTrack(BinaryReader reader) => new(reader.ReadString())
    {
        Positions = ReadKeys(reader, ReadVector),
        Rotations = ReadKeys(reader, ReadRotation),
        Scales = ReadKeys(reader, ReadVector),
    };

    static ToggleTrack ReadToggleTrack(BinaryReader reader) => new(
        Path: reader.ReadString(),
        Component: reader.ReadString(),
        Keys: ReadKeys(reader, static reader => reader.ReadBoolean()));

    static TrackKey<T>[] ReadKeys<T>(BinaryReader reader, Func<BinaryReader, T> readValue)
    {
        var keys = ReadList(reader, reader => new TrackKey<T>(reader.ReadSingle(), readValue(reader)));
        for (var i = 0; i < keys.Length; i++)
        {
            // Equal times pass; a step back in time, NaN or infinity does not.
            var sorted = float.IsFinite(keys[i].Time) && (i == 0 || keys[i - 1].Time <= keys[i].Time);
            if (!sorted) throw new InvalidDataException("its keys are not sorted by time");
        }
        return keys;
    }

    static T[] ReadList<T>(BinaryReader reader, Func<BinaryReader, T> readItem)
    {
        var count = reader.Read7BitEncodedInt();
        var bytesLeft = reader.BaseStream.Length - reader.BaseStream.Position;
        // Each item takes at least one byte, so a larger count must be wrong. Checking first keeps
        // a corrupt count from allocating a huge array.
        if (count < 0 || count > bytesLeft) throw new InvalidDataException("its data ends too soon");
        var items = count == 0 ? [] : new T[count];
        for (var i = 0; i < count; i++) items[i] = readItem(reader);
        return items;
    }

    static Vector3 ReadVector(BinaryReader reader) => new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());

    static Quaternion ReadRotation(BinaryReader reader)
    {
        // There is no division by short.MaxValue, because Normalize removes the common scale. Zero
        // has no direction and would become NaN.
        var scaled = new Quaternion(reader.ReadInt16(), reader.ReadInt16(), reader.ReadInt16(), reader.ReadInt16());
        return scaled.LengthSquared() > 0 ? Quaternion.Normalize(scaled) : throw new InvalidDataException("a rotation is zero");
    }
}
