using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>The text of an actor's speech bubble.</summary>
public sealed class Bubble
{
    string? content;

    /// <summary>There is a text to show.</summary>
    public bool IsInited { get; private set; }

    /// <summary><see cref="Content"/> has not been read since it was set.</summary>
    public bool IsNew { get; private set; }

    /// <summary>In milliseconds on the server's clock.</summary>
    public long CreateTime { get; private set; }

    public string? Content
    {
        get
        {
            IsNew = false;
            return content;
        }
    }

    /// <summary>Shows the text of a wedding cheer.</summary>
    public void Set(int cheerID) =>
        Set(MarryTable.GetWeddingCheerECont(cheerID) is { } cheer ? TextTable.GetTextByID((int)cheer.des) : "");

    public void Set(string? content)
    {
        this.content = content;
        IsInited = IsNew = true;
        CreateTime = TimeManager.Instance.NowTime;
    }

    public void Clear() => IsInited = false;
}
