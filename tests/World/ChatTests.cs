using CusProtobuf;
using Vorn.Core;

namespace Vorn.World.Tests;

public sealed class ChatTests : IDisposable
{
    readonly WorldStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_players_text_cannot_carry_markup_break_its_line_or_fill_the_memory()
    {
        var mira = stage.Join("Mira");
        mira.Run(static () => LuaManager.Instance.DoString("require('pages/chat').open()"));
        mira.WaitForPanel("chat_view");
        foreach (var text in new[] { new string('W', 1 << 20), "<b>W</b>\n\u2028[014#-1#Shop#42]" })
        {
            var line = new PChatMsg { sender = new PPlayerInfo { nick = "<b>\rEve" }, content = new() { text = text } };
            mira.Receive(new ChannelChatMsgRsp { channelType = 2, msgList = { line } });
        }
        stage.Wait(0.5);

        Assert.Equal("‹b> Eve", mira.Get(static () => Panels.Read("chat_view", "lines/1/nick")));
        Assert.Equal("‹b>W‹/b>  [014#-1#Shop#42]", mira.Get(static () => Panels.Read("chat_view", "lines/1/words")));
        Assert.Empty(mira.Errors);
    }
}
