using System.Net.Sockets;
using System.Threading.Tasks.Sources;
using Vorn.Net;

namespace Vorn.Game.Tests;

/// <summary>
/// A single-threaded network. Work items, bytes and completions get seeded random delays, and simultaneous events run in seeded
/// random order.
/// </summary>
sealed class SimulatedNetwork(Random random) : INetwork
{
    readonly PriorityQueue<Action, double> events = new();

    /// <summary>Seconds.</summary>
    public double Now { get; private set; }

    /// <summary>The maximum delay, in seconds.</summary>
    public double Lag { get; set; } = 0.2;

    /// <summary>When true, connections are refused.</summary>
    public bool IsDown { get; set; }

    /// <summary>Called with each new link, for the server to attach to.</summary>
    public Action<SimulatedLink> Accept { get; set; } = static _ => { };

    public void Run(Action work) => Soon(work);

    public ILink? Connect(string host, int port, bool isIp)
    {
        if (IsDown) throw new SocketException((int)SocketError.ConnectionRefused);
        var link = new SimulatedLink(this, random);
        Accept(link);
        return link;
    }

    /// <summary>Schedules an action with a tiny jitter, so that simultaneous events vary in order.</summary>
    public void After(double delay, Action action) => events.Enqueue(action, Now + delay + (random.NextDouble() / 1e6));

    public void Soon(Action action) => After(random.NextDouble() * Lag, action);

    public void RunUntil(double time)
    {
        while (events.TryPeek(out var action, out var due) && due <= time)
        {
            events.Dequeue();
            Now = due;
            action();
        }
        Now = time;
    }
}

/// <summary>How a link ends when the client did not close it.</summary>
enum LinkFailure
{
    None,

    /// <summary>The server closes the link; bytes that have arrived can still be read.</summary>
    Closed,

    /// <summary>Reading and writing fail.</summary>
    Reset,

    /// <summary>Nothing more arrives, and no error is reported.</summary>
    Silent,
}

sealed class SimulatedLink(SimulatedNetwork network, Random random) : ILink
{
    readonly Completion receiving = new(), sending = new();
    readonly MemoryStream stream = new();
    readonly Queue<byte[]> inFlight = new();
    readonly Queue<(long Offset, Action Passed)> marks = new();
    byte[] target = [];

    /// <summary>How many bytes of the stream have arrived, and how many the client has read.</summary>
    int arrived, read;

    /// <summary>Called with each packet that the client sends.</summary>
    public Action<byte[]> Sent { get; set; } = static _ => { };

    public LinkFailure LinkFailure { get; private set; }

    public bool IsClosed { get; private set; }

    public bool IsAlive => LinkFailure == LinkFailure.None && !IsClosed;

    /// <summary>The server has sent invalid bytes, after which the client stops reading.</summary>
    public bool IsMute { get; set; }

    /// <summary>Sends to the client, split at random offsets.</summary>
    public void Write(ReadOnlySpan<byte> bytes)
    {
        stream.Write(bytes);
        for (var left = bytes.Length; left > 0;)
        {
            var count = random.Next(3) == 0 ? random.Next(1, left + 1) : left;
            left -= count;
            network.Soon(() => Arrive(count));
        }
    }

    /// <summary>Calls back once the client has read everything written so far, before it parses the bytes.</summary>
    public void MarkEnd(Action passed) => marks.Enqueue((stream.Length, passed));

    public void End(LinkFailure cut)
    {
        LinkFailure = cut;
        network.Soon(Complete);
    }

    public ValueTask<int> Receive(byte[] buffer)
    {
        ObjectDisposedException.ThrowIf(IsClosed, this);
        target = buffer;
        // A socket with buffered data may complete synchronously.
        if (LinkFailure != LinkFailure.Reset && arrived > read && random.Next(2) == 0) return new(Take());
        network.Soon(Complete);
        return new(receiving, receiving.Begin());
    }

    public ValueTask Send(byte[] packet)
    {
        ObjectDisposedException.ThrowIf(IsClosed, this);
        if (LinkFailure == LinkFailure.Reset) throw new SocketException((int)SocketError.ConnectionReset);
        inFlight.Enqueue(packet);
        network.Soon(() =>
        {
            if (IsAlive) Sent(inFlight.Dequeue());
        });
        network.Soon(() => sending.End(0));
        return new(sending, sending.Begin());
    }

    public void Dispose()
    {
        ObjectDisposedException.ThrowIf(IsClosed, this);
        IsClosed = true;
        network.Soon(Complete);
    }

    void Arrive(int count)
    {
        if (LinkFailure != LinkFailure.None) return;
        arrived += count;
        Complete();
    }

    void Complete()
    {
        if (!receiving.IsPending) return;
        // Bytes that arrived earlier may still be delivered after the client has closed the link.
        if (LinkFailure != LinkFailure.Reset && arrived > read) receiving.End(Take());
        else if (IsClosed || LinkFailure == LinkFailure.Reset)
        {
            receiving.Fail(new SocketException((int)SocketError.ConnectionReset));
        }
        else if (LinkFailure == LinkFailure.Closed) receiving.End(0);
    }

    int Take()
    {
        var most = Math.Min(arrived - read, target.Length);
        var count = random.Next(4) == 0 ? random.Next(1, most + 1) : most;
        stream.GetBuffer().AsSpan(read, count).CopyTo(target);
        read += count;
        while (!IsClosed && marks.TryPeek(out var mark) && mark.Offset <= read) marks.Dequeue().Passed();
        return count;
    }
}

/// <summary>A pending receive or send. Its continuation runs synchronously.</summary>
sealed class Completion : IValueTaskSource<int>, IValueTaskSource
{
    ManualResetValueTaskSourceCore<int> core;

    public bool IsPending { get; private set; }

    public short Begin()
    {
        if (IsPending) throw new InvalidOperationException("There is one under way.");
        IsPending = true;
        core.Reset();
        return core.Version;
    }

    public void End(int count)
    {
        IsPending = false;
        core.SetResult(count);
    }

    public void Fail(Exception e)
    {
        IsPending = false;
        core.SetException(e);
    }

    int IValueTaskSource<int>.GetResult(short token) => core.GetResult(token);

    void IValueTaskSource.GetResult(short token) => core.GetResult(token);

    public ValueTaskSourceStatus GetStatus(short token) => core.GetStatus(token);

    public void OnCompleted(Action<object?> continuation, object? state, short token, ValueTaskSourceOnCompletedFlags flags) =>
        core.OnCompleted(continuation, state, token, flags);
}
