using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.World.Tests;

public class SignInTests
{
    [Fact]
    public void A_person_gets_into_the_game_and_stays_there_when_the_connection_breaks()
    {
        var folder = Directory.CreateTempSubdirectory("vorn-world-");
        var world = GameWindow.Publish();
        using (var person = new Person())
        using (var server = new GameServer(Path.Combine(folder.FullName, "server"), world))
        using (var game = new GameWindow(Path.Combine(folder.FullName, "home"), world, server))
        {
            game.Until(() => game.App.Clock.Frame > 20);
            game.Keep("loading");
            game.Until(() => MainUpdate.Instance.IsLoginViewLoaded);
            game.Keep("sign-in");
            var page = MainUpdate.Instance.AddComponent<SignInPage>();
            person.LookAt("Vorn");
            person.Click(200, 1118);
            game.Until(() => game.App.Window.TextArea != null);
            person.Type("Mira");
            game.Until(() => page.AccountName == "Mira");
            person.Click(500, 1118);
            game.Until(() => game.App.Window.TextArea?.X > 360);
            person.Type("open sesame");
            game.Keep("sign-in-filled");
            person.Click(470, 1185);

            game.Until(() => page.Step == SignInStep.RoleCreation);
            game.Keep("role-creation");
            person.Click(290, 620);
            person.Click(560, 856);
            game.Until(() => page.Nick != "");
            person.Click(360, 965);
            game.Until(() => page.Step == SignInStep.RoleChoice);
            game.Keep("role-choice");
            person.Click(548, 576);
            game.Until(() => page.Step == SignInStep.InGame);
            game.Keep("in-game");

            var resumed = 0;
            var overlay = MainUpdate.Instance.AddComponent<ReconnectTipView>();
            NotificationManager.Instance.AddCommand(NoticeCommand.RECONNECT_SUCCEED, _ => resumed++);
            person.Click(250, 1145);
            game.Until(() => overlay.Shown != null);
            game.Until(() => resumed == 1 && overlay.Shown == null);
            Assert.Equal((true, SignInStep.InGame), (NetworkManager.Instance.IsConnect, page.Step));

            person.Click(470, 1145);
            game.Until(() => page.Step == SignInStep.Account);
            Assert.False(NetworkManager.Instance.IsConnect);
            var written = server.Log + string.Join('\n', game.Lines.Select(line => line.Text));
            Assert.DoesNotContain("sesame", written);
            Assert.DoesNotContain(game.Lines, line => line.Kind is LogKind.Error or LogKind.Exception);
        }
        folder.Delete(recursive: true);
    }
}
