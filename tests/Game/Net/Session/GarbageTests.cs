/*
 * Measures the memory that the receive path allocates once it has warmed up. RepeatingLink stands
 * in for both network and link and completes a pending receive with the same prepared bytes, frame
 * after frame. NetworkManager passes the messages to handlers that decode and recycle them at
 * once, so pooled objects serve the next frame. Everything has to run on the test's thread,
 * because allocations are counted per thread.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

public class GarbageTests
{
    const int MessagesInFrame = 60, Frames = 600;
    const string Name = "Mira";

    /// <summary>Ten seconds of traffic, measured from the link's bytes to the handlers.</summary>
    [Fact]
    public void Receiving_3600_messages_per_second_allocates_only_strings()
    {
        using var stage = new GameStage();
        var link = new RepeatingLink();
        Shared.Of<NetworkChoice>().Network = link;
        var handled = 0;
        // The message id comes from the class name, so T must be named like its EProtocol member.
        void Handle<T>(Action<T> recycle) where T : Message, new() =>
            NetworkEventManager.Instance.RegisterEventHandler(Enum.Parse<EProtocol>(typeof(T).Name), (_, body) =>
            {
                // Recycling right after decoding lets the next message reuse the objects; without
                // it each message would need new ones.
                recycle(ProtobufTool.PDeserialize<T>(body));
                handled++;
            });

        Handle<StartMoveRsp>(StartMoveRspDealer.OnRecycle);
        Handle<EnterViewRsp>(EnterViewRspDealer.OnRecycle);
        Handle<ChangeNameRsp>(ChangeNameRspDealer.OnRecycle);
        NetworkManager.Instance.Connect("", 0, false, static _ => { });

        long Run()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < Frames; i++)
            {
                link.Arrive();
                NetworkManager.Instance.Update();
            }
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        // The first run fills the pools and grows the buffers, so its allocations are not counted.
        Run();
        var garbage = Run();
        // Both runs together handle 2 * 600 * 60 = 72,000 messages. Without this check, a link
        // that delivers nothing would look free of garbage.
        Assert.Equal(2 * Frames * MessagesInFrame, handled);
        var before = GC.GetAllocatedBytesForCurrentThread();
        // Measures one string as long as the name instead of assuming its size. Each frame brings
        // one name, so a run may allocate 600 of them.
        _ = new string('x', Name.Length);
        Assert.Equal(Frames * (GC.GetAllocatedBytesForCurrentThread() - before), garbage);
    }

    /// <summary>A link that delivers the same bytes repeatedly.</summary>
    sealed class RepeatingLink : INetwork, ILink
    {
        readonly byte[] packets = MakeFrame();
        /// <summary>
        /// One reusable source backs every receive, so that the link itself adds no allocations to
        /// the measurement.
        /// </summary>
        readonly Completion receiving = new();
        byte[] target = [];

        public void Run(Action work) => work();

        public ILink Connect(string host, int port, bool isIp) => this;

        public ValueTask<int> Receive(byte[] buffer)
        {
            // Only remembers the buffer; Arrive fills it later and completes the receive. Arrive
            // therefore needs a pending receive whose buffer holds a whole frame.
            target = buffer;
            return new(receiving, receiving.Begin());
        }

        public ValueTask Send(byte[] packet) => default;

        public void Arrive()
        {
            packets.CopyTo(target, 0);
            receiving.End(packets.Length);
        }

        public void Dispose() { }

        static byte[] MakeFrame()
        {
            var vector = new PVector3 { x = 1, y = 2, z = 3 };
            var move = MessageCodec.Encode(new StartMoveRsp { uid = 7, pos = vector, des = vector });
            var view = new EnterViewRsp();
            for (uint i = 0; i < 5; i++) view.actors.Add(new PActor { uid = i, pos = vector, dir = vector, des = vector });
            var enter = MessageCodec.Encode(view);
            var name = MessageCodec.Encode(new ChangeNameRsp { nowName = Name });
            // One name, then 59 messages: 10, 20, 30, 40 and 50 are views with five actors each,
            // and the other 54 are moves.
            return
            [
                .. Packet.Of((int)EProtocol.ChangeNameRsp, name),
                .. Enumerable.Range(1, MessagesInFrame - 1).SelectMany(i =>
                    i % 10 > 0 ? Packet.Of((int)EProtocol.StartMoveRsp, move) : Packet.Of((int)EProtocol.EnterViewRsp, enter)),
            ];
        }
    }
}
