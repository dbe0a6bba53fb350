/*
 * Tests that messages and their nested records return to the pools through the dealers' OnRecycle
 * methods and come out again clean. The first test finds the recyclers by reflection and feeds
 * them generated samples; the others build small messages by hand and check counts and object
 * identity. xUnit creates the class anew for each test, so each has its own stage, and the exact
 * counts rely on pools that start empty.
 */
using System.Reflection;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.Oracle;
using Vorn.Protocol;

namespace Vorn.Game.Tests.Net;

public sealed class RecyclerTests : IDisposable
{
    readonly GameStage stage = new();
    readonly Samples samples = new(seed: 1);

    public void Dispose() => stage.Dispose();

    /// <summary>Covers every message class that has a recycler, and its nested records.</summary>
    [Fact]
    public void Recycled_message_is_reset_and_reused_once()
    {
        foreach (var (type, recycle) in FindRecyclers())
        {
            for (int round = 0; round < 20; round++)
            {
                var message = samples.Make(type);
                // Creates the extension data, so that the null check below proves that recycling
                // removes it.
                message.GetExtensionObject(true);
                recycle(message);
                // The second call must have no effect. Otherwise the pool would hold the instance
                // twice and hand it to two owners.
                recycle(message);
            }
            recycle(null);
        }

        // Goes through the message types rather than the recyclers, because nested records land in
        // the pools of their own types.
        foreach (var type in MessageTypes.All)
        {
            // A new instance gives the expected bytes. The exception encodes an empty field 1
            // after its reset: 0x0A is the tag of a length-delimited field 1, and 0 is its length.
            byte[] clean = type == OnNickNameChangeRsp.Type ? [0x0A, 0] : MessageCodec.Encode(type.Create());
            // Compares by reference, since two clean messages of a type may have equal content.
            var taken = new HashSet<Message>(ReferenceEqualityComparer.Instance);
            while (ClassLibrary.InsPool.CountIdle(type) > 0)
            {
                var message = ClassLibrary.TryGetInstance(type);
                Assert.True(taken.Add(message), $"{type} is handed out twice");
                Assert.Equal(clean, MessageCodec.Encode(message));
                Assert.Null(message.GetExtensionObject(false));
            }
        }
    }

    /// <summary>
    /// FlattenHierarchy also finds an OnRecycle that a dealer inherits. The message type is matched
    /// by the parameter's class name, and Single throws unless exactly one matches.
    /// </summary>
    static IEnumerable<(MessageType Type, Action<Message?> Recycle)> FindRecyclers() =>
        from dealer in typeof(ClassLibrary).Assembly.GetTypes()
        where dealer.Name.EndsWith("Dealer", StringComparison.Ordinal) && dealer.Namespace == "Vorn.Net"
        from method in dealer.GetMethods(BindingFlags.Public | BindingFlags.Static | BindingFlags.FlattenHierarchy)
        where method.Name == "OnRecycle"
        let type = MessageTypes.All.Single(type => type.Name == method.GetParameters()[0].ParameterType.Name)
        select (type, (Action<Message?>)(message => method.Invoke(null, [message])));

    [Fact]
    public void Nested_records_are_recycled_with_their_message_and_reused()
    {
        var actor = new PActor
        {
            pos = new(),
            dir = new(),
            des = new(),
            props = new() { fighterProp = new() { hp = 1 }, playerProp = new() { level = 2, guildName = "A", avatar = new() } },
        };
        // The same actor is written three times, but reading creates three separate ones, each
        // with its own nested records.
        byte[] view = ProtobufTool.PSerialize(new EnterViewRsp { actors = { actor, actor, actor } });
        var first = ProtobufTool.PDeserialize<EnterViewRsp>(view);
        // Copied before recycling, which empties the message's own list.
        var actors = first.actors.ToArray();
        EnterViewRspDealer.OnRecycle(first);
        MessageType[] kinds =
        [
            EnterViewRsp.Type, PActor.Type, PVector3.Type, PActorPropSet.Type, PFighterProp.Type, PPlayerProp.Type, PAvatar.Type,
        ];
        // One response holds three actors, and each has three vectors (pos, dir, des), hence 9.
        // The other records occur once per actor.
        Assert.Equal([1, 3, 9, 3, 3, 3, 3], kinds.Select(ClassLibrary.InsPool.CountIdle));

        var next = ProtobufTool.PDeserialize<EnterViewRsp>(ProtobufTool.PSerialize(new EnterViewRsp
        {
            actors = { new() { uid = 7, props = new() { playerProp = new() { level = 0 } } } },
        }));
        Assert.Same(first, next);
        // Records are recycled last to first, and the pool is first in, first out.
        Assert.Same(actors[2], Assert.Single(next.actors));
        // The record held level 2, guild "A" and an avatar before. Now only level counts as
        // specified, although its value is 0, and the rest is back to its defaults.
        var player = next.actors[0].props!.playerProp!;
        Assert.True(player.levelSpecified && !player.guildNameSpecified);
        Assert.Equal(("nil", -1), (player.guildName, player.teamId));
        Assert.Null(player.avatar);
    }

    [Fact]
    public void Record_with_two_owners_is_recycled_once()
    {
        var avatar = new PAvatar();
        PPlayerPropDealer.OnRecycle(new PPlayerProp { avatar = avatar, baseAvatar = avatar });
        Assert.Same(avatar, ClassLibrary.TryGetInstance(PAvatar.Type));
        // The pool held the avatar only once, so the second request must give another object.
        Assert.NotSame(avatar, ClassLibrary.TryGetInstance(PAvatar.Type));
    }
}
