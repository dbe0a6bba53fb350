using System.Runtime.CompilerServices;

namespace Vorn.Core;

/// <summary>Reads table files. Each is loaded once, and its bytes are kept for whoever asks later.</summary>
public sealed class ExlDataManger // sic
{
    /// <summary>Seconds. Whoever gets a table decodes it at once, which takes some milliseconds for a large one.</summary>
    const float longestStep = 0.005f;

    /// <summary>Files are decrypted when they arrive. Were all loaded at once, they would arrive in the same frame.</summary>
    const int loadsAtOnce = 8;

    /// <summary>In the order in which they were first asked for.</summary>
    readonly List<ExlDataElement> exlDataList = [];
    readonly Queue<ExlDataRequest> reqQueue = new();

    public static ExlDataManger Instance => Shared.Of<ExlDataManger>();

    public void Init()
    {
        exlDataList.Clear();
        reqQueue.Clear();
    }

    /// <summary>Answers at once when the file is there, otherwise from a later <see cref="Update"/>.</summary>
    public void RequestExlData(ExlDataRequest req)
    {
        var element = FindTheSameData(req.Path);
        if (element == null) exlDataList.Add(element = new ExlDataElement(req.Path));
        if (element.LoadStatus == ExlDataElement.Status.Loaded)
        {
            req.Callback(element.Content);
            return;
        }
        element.TryAgain();
        reqQueue.Enqueue(req);
    }

    /// <summary>Once a frame. What is asked for meanwhile waits for the next one.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (reqQueue.Count == 0) return;
        // Who gets no answer before the time is over waits, too, and keeps his place.
        var time = new TimeLimit(longestStep);
        var loading = exlDataList.Count(static element => element.LoadStatus == ExlDataElement.Status.Loading);
        for (var left = reqQueue.Count; left > 0 && reqQueue.TryDequeue(out var request); left--)
        {
            if (FindTheSameData(request.Path) is not { } element) continue;
            if (element.IsKnown && !time.IsOver)
            {
                request.Callback(element.Content);
                continue;
            }
            reqQueue.Enqueue(request);
            if (element.IsKnown || element.LoadStatus != ExlDataElement.Status.Wait || loading == loadsAtOnce) continue;
            loading++;
            element.BeginLoad();
        }
    }

    public void Destroy()
    {
        Init();
        Shared.Forget<ExlDataManger>();
    }

    public ExlDataElement? FindTheSameData(string path)
    {
        foreach (var element in exlDataList)
        {
            if (element.IsThis(path)) return element;
        }
        return null;
    }
}

/// <summary>A table file that somebody wants.</summary>
/// <param name="callback">Gets the path and the file's bytes, which it only reads; null when the file can't be had.</param>
public readonly struct ExlDataRequest(string path, Action<string, object?> callback)
{
    public string Path => path;

    public void Callback(byte[]? content) => callback(path, content);
}
