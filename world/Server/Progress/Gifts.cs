/*
 * Keeps one pending gift per role, from the task that promises it to the claim that puts it into
 * the bag. The client is told the remaining time on entry, after a reconnect, and after each
 * promise or claim.
 */
using CusProtobuf;

namespace Vorn.Server;

/// <summary>A reward that a task promises for later. A role waits for one at a time; its icon counts down meanwhile.</summary>
sealed class Gifts
{
    readonly Database database;
    readonly Table<PendingGift> pending;
    readonly Bags bags;
    readonly TimeProvider time;

    public Gifts(Lobby lobby, TimeProvider time)
    {
        database = lobby.Database;
        bags = lobby.Bags;
        this.time = time;
        pending = lobby.Roles.OpenTable<PendingGift>("gifts");
        lobby.Entrance.Entered += SendState;
        lobby.Sessions.Resumed += SendState;
        lobby.Routes.On<OnlineLotteryReq>(Claim);
    }

    public void Promise(Player player, TaskRule task)
    {
        if (task.Gift is not { } gift) return;
        pending.Put(player.Role.Id, new PendingGift(gift.Item, time.GetUtcNow().ToUnixTimeSeconds() + gift.Seconds));
        // Waits for the commit, so that the client never hears of a gift that was rolled back.
        database.AfterCommit(() => SendState(player));
    }

    void SendState(Player player)
    {
        var gift = pending.Find(player.Role.Id);
        player.Send(new OnlineLotteryUpdateInfoRsp { lotteryTimes = gift is null ? 0 : 1, dailyTime = SecondsUntil(gift) });
    }

    /// <summary>
    /// Without a gift the subtraction yields null and the result is 0. A gift due at 1000 gives 60
    /// at 940, and 0 at 1010.
    /// </summary>
    int SecondsUntil(PendingGift? gift) => (int)Math.Max(gift?.ReadyAt - time.GetUtcNow().ToUnixTimeSeconds() ?? 0, 0);

    void Claim(Player player, OnlineLotteryReq message)
    {
        var error = EProtoErrorCode.SystemError;
        // The null check is needed because SecondsUntil also returns 0 when there is no gift.
        if (pending.Find(player.Role.Id) is { } gift && SecondsUntil(gift) == 0)
        {
            // Item and removal are stored together. If the bag is full, the gift stays for another
            // claim.
            database.Transaction(() =>
            {
                error = bags.TryGiveAll(player, [gift.Item], coins: 0) ? EProtoErrorCode.Success : Tasks.BagFull;
                if (error == EProtoErrorCode.Success) pending.Remove(player.Role.Id);
            });
        }
        player.Send(new OnlineLotteryRsp { errCode = (int)error });
        SendState(player);
    }

    /// <param name="ReadyAt">Unix time in seconds.</param>
    sealed record PendingGift(ItemStack Item, long ReadyAt);
}
