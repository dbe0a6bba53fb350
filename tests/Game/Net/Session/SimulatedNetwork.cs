using System.Net.Sockets;
using System.Threading.Tasks.Sources;
using Vorn.Net;

namespace Vorn.Game.Tests;

/// <summary>
/// A network on one thread, whose work, bytes and completions each take a time that is drawn from a seed. What is due at one
/// moment comes in an order that is drawn, too.
/// </summary>
sealed class SimulatedNetwork(Random random) : INetwork
{
    readonly PriorityQueue<Action, double> events = new();

    /// <summary>Seconds.</summary>
    public double Now { get; private set; }

    /// <summary>The longest that anything takes, in seconds.</summary>
    public double Lag { get; set; } = 0.2;

    /// <summary>Nobody takes a connection.</summary>
    public bool IsDown { get; set; }

    /// <summary>The server's side of each new link.</summary>
    public Action<SimulatedLink> Accept { get; set; } = static _ => { };

    public void Run(Action work) => Soon(work);

    public ILink? Connect(string host, int port, bool isIp)
    {
        if (IsDown) throw new SocketException((int)SocketError.ConnectionRefused);
        var link = new SimulatedLink(this, random);
        Accept(link);
        return link;
    }

    /// <summary>Not quite on time, or what is due at one moment would always come in the same order.</summary>
    public void After(double delay, Action happens) => events.Enqueue(happens, Now + delay + (random.NextDouble() / 1e6));

    public void Soon(Action happens) => After(random.NextDouble() * Lag, happens);

    public void RunUntil(double time)
    {
        while (events.TryPeek(out var happens, out var due) && due <= time)
        {
            events.Dequeue();
            Now = due;
            happens();
        }
        Now = time;
    }
}

/// <summary>How a link ends that the client has not closed.</summary>
enum Cut
{
    None,

    /// <summary>The server closes it: what has arrived can still be read.</summary>
    Closed,

    /// <summary>Reading and writing fail.</summary>
    Reset,

    /// <summary>Nothing arrives any more, and nobody is told.</summary>
    Silent,
}

sealed class SimulatedLink(SimulatedNetwork network, Random random) : ILink
{
    readonly Completion receiving = new(), sending = new();
    readonly MemoryStream stream = new();
    readonly Queue<byte[]> underWay = new();
    readonly Queue<(long Place, Action Passed)> marks = new();
    byte[] target = [];

    /// <summary>Bytes of the stream that have arrived, and those that the client has read.</summary>
    int arrived, read;

    /// <summary>Gets what the client sends.</summary>
    public Action<byte[]> Sent { get; set; } = static _ => { };

    public Cut Cut { get; private set; }

    public bool IsClosed { get; private set; }

    public bool IsAlive => Cut == Cut.None && !IsClosed;

    /// <summary>The server has sent what makes the client read no further.</summary>
    public bool IsMute { get; set; }

    /// <summary>Sends to the client, in pieces that end at any byte.</summary>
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

    /// <summary>Calls as soon as the client gets all that was written so far, before it looks at it.</summary>
    public void MarkEnd(Action passed) => marks.Enqueue((stream.Length, passed));

    public void End(Cut cut)
    {
        Cut = cut;
        network.Soon(Complete);
    }

    public ValueTask<int> Receive(byte[] buffer)
    {
        target = buffer;
        // A socket that has something already may give it at once.
        if (Cut != Cut.Reset && arrived > read && random.Next(2) == 0) return new(Take());
        network.Soon(Complete);
        return new(receiving, receiving.Begin());
    }

    public ValueTask Send(byte[] packet)
    {
        if (Cut == Cut.Reset || IsClosed) throw new SocketException((int)SocketError.ConnectionReset);
        underWay.Enqueue(packet);
        network.Soon(() =>
        {
            if (IsAlive) Sent(underWay.Dequeue());
        });
        network.Soon(() => sending.End(0));
        return new(sending, sending.Begin());
    }

    public void Dispose()
    {
        IsClosed = true;
        network.Soon(Complete);
    }

    void Arrive(int count)
    {
        if (Cut != Cut.None) return;
        arrived += count;
        Complete();
    }

    void Complete()
    {
        if (!receiving.IsPending) return;
        // Even after the client has closed the link, bytes that came before may still be handed over.
        if (Cut != Cut.Reset && arrived > read) receiving.End(Take());
        else if (IsClosed || Cut == Cut.Reset) receiving.Fail(new SocketException((int)SocketError.ConnectionReset));
        else if (Cut == Cut.Closed) receiving.End(0);
    }

    int Take()
    {
        var most = Math.Min(arrived - read, target.Length);
        var count = random.Next(4) == 0 ? random.Next(1, most + 1) : most;
        stream.GetBuffer().AsSpan(read, count).CopyTo(target);
        read += count;
        while (!IsClosed && marks.TryPeek(out var mark) && mark.Place <= read) marks.Dequeue().Passed();
        return count;
    }
}

/// <summary>The end of a receive or a send, which whoever waits for it learns on the spot.</summary>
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
