using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>One buff on an actor. Records are pooled: one that was removed may be reused by the next buff message.</summary>
public sealed class BuffInfo(int poolIndex)
{
    [ForScripts] public int poolIndex { get; } = poolIndex;

    [ForScripts] public int buffId { get; set; }

    /// <summary>On the server's clock; only the scripts interpret it.</summary>
    [ForScripts] public long buffEndTime { get; set; }

    /// <summary>The caster's uid.</summary>
    [ForScripts] public int sourceUID { get; set; }

    [ForScripts] public int stackNum { get; set; }

    [ForScripts]
    public void ResetData()
    {
        buffId = 0;
        buffEndTime = 0;
        sourceUID = 0;
        stackNum = 0;
    }

    /// <summary>A field that the entry lacks keeps its value.</summary>
    [ForScripts]
    public void SetData(PBuffInfo entry)
    {
        buffId = entry.buffId;
        if (entry.endTimeSpecified) buffEndTime = entry.endTime;
        if (entry.sourceUidSpecified) sourceUID = entry.sourceUid;
        if (entry.stackNumSpecified) stackNum = entry.stackNum;
    }
}
