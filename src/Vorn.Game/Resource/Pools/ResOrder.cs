using Vorn.Engine;

namespace Vorn.Resource;

/// <summary>Receives a handle whose reference count already includes the receiver.</summary>
public delegate void OnResBack<in TRes>(TRes res);

/// <summary>A pending load and its callbacks.</summary>
public sealed class ResOrder<TRes>(string orderName, string orderPath)
{
    /// <summary>In seconds of game time.</summary>
    public float OrderTime { get; } = App.Current.Clock.Time;

    public string OrderName => orderName;

    public string OrderPath => orderPath;

    public List<OnResBack<TRes>> ChangeableCallBackList { get; } = [];

    public List<OnResBack<TRes>> ChangelessCallBackList { get; } = [];

    internal void Add(OnResBack<TRes> callBack, bool canChange) =>
        (canChange ? ChangeableCallBackList : ChangelessCallBackList).Add(callBack);
}
