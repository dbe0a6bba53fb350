namespace Vorn.Core;

/// <summary>One reference to a scene template. Unlike the cache, it also answers a failed load, with null.</summary>
sealed class TemplateRequest
{
    readonly string path;
    Action<object?>? answer;
    bool isReleased;

    /// <param name="answer">Called at most once, possibly before the constructor returns, and never after a release.</param>
    public TemplateRequest(PrefabAndDependRes row, Action<object?> answer)
    {
        (path, this.answer) = (row.prefabPath, answer);
        var dependencies = new DependenceInfo();
        dependencies.SetPrefabInfo(row);
        PrefabLab.Instance.RequestWithRetry(path, (_, asset) => Answer(asset), dependencies);
    }

    public bool IsPending => answer != null;

    /// <summary>Looks for a failure. Returns true while the request is still pending.</summary>
    public bool Poll()
    {
        if (IsPending && PrefabLab.Instance.HasFailed(path)) Answer(null);
        return IsPending;
    }

    public void Release()
    {
        if (!isReleased) PrefabLab.Instance.RemoveResRef(path);
        (isReleased, answer) = (true, null);
    }

    void Answer(object? asset)
    {
        var call = answer;
        answer = null;
        call?.Invoke(asset);
    }
}
