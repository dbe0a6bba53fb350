using System.Runtime.CompilerServices;

namespace Vorn.Core;

/// <summary>Loads table files. Each is loaded once and its bytes are cached for later requests.</summary>
public sealed class ExlDataManger // sic
{
    /// <summary>Seconds per frame. Callbacks decode their table at once, which takes milliseconds for a large one.</summary>
    const float frameBudget = 0.005f;

    /// <summary>Files are decrypted on arrival; without this limit they would all arrive in the same frame.</summary>
    const int maxConcurrentLoads = 8;

    /// <summary>In order of first request.</summary>
    readonly List<ExlDataElement> exlDataList = [];
    readonly Queue<ExlDataRequest> reqQueue = new();

    public static ExlDataManger Instance => Shared.Of<ExlDataManger>();

    public void Init()
    {
        exlDataList.Clear();
        reqQueue.Clear();
    }

    /// <summary>Calls back immediately if the file is cached, otherwise from a later <see cref="Update"/>.</summary>
    public void RequestExlData(ExlDataRequest req)
    {
        var element = FindTheSameData(req.Path);
        if (element == null) exlDataList.Add(element = new ExlDataElement(req.Path));
        if (element.LoadStatus == ExlDataElement.Status.Loaded)
        {
            req.Callback(element.Content);
            return;
        }
        element.ClearFailure();
        reqQueue.Enqueue(req);
    }

    /// <summary>Called once per frame. Requests made by callbacks wait for the next frame.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (reqQueue.Count == 0) return;
        // Requests that miss the time budget are requeued in their original order.
        var time = new TimeLimit(frameBudget);
        var loading = exlDataList.Count(static element => element.LoadStatus == ExlDataElement.Status.Loading);
        for (var left = reqQueue.Count; left > 0 && reqQueue.TryDequeue(out var request); left--)
        {
            if (FindTheSameData(request.Path) is not { } element) continue;
            if (element.HasResult && !time.IsOver)
            {
                request.Callback(element.Content);
                continue;
            }
            reqQueue.Enqueue(request);
            if (element.HasResult || element.LoadStatus != ExlDataElement.Status.Wait || loading == maxConcurrentLoads) continue;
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

/// <summary>A request for a table file.</summary>
/// <param name="callback">Receives the path and the file's bytes (read-only), or null if loading failed.</param>
public readonly struct ExlDataRequest(string path, Action<string, object?> callback)
{
    public string Path => path;

    public void Callback(byte[]? content) => callback(path, content);
}
