/*
 * Runs the real server program as a child process, kills it in the middle of a game and starts it
 * again on the same folder. The role, its position, the finished task and its reward have to
 * survive. The second run is ended by closing its standard input, to check the orderly exit as
 * well. Launch starts the process, reads its ports and signs a client in.
 */
using System.Diagnostics;
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class RestartTests
{
    [Fact]
    public async Task Killed_server_restarts_without_data_loss()
    {
        var folder = Directory.CreateTempSubdirectory("vorn-server-");
        var world = TestWorld.Write(folder.FullName);
        var (process, client, web) = await Launch("User.register");
        var role = (await client.Request<CreateRoleRsp>(new CreateRoleReq { nick = "云清歌", roleType = 1, sex = 2 })).roleId;
        await client.Enter(role);
        client.Send(new WaitForStartReq());
        client.Send(new TeleportReq { pointId = 1 });
        // Kept to compare it with the position after the restart.
        var seen = (await client.SkipTo<TeleportPosRsp>()).pos.ToVector();
        // The task can be finished once the server has noticed the arrival, so this message is
        // awaited first.
        await client.SkipTo<UpdateTaskRsp>();
        client.Send(new FinishTaskReq { taskId = 1 });
        // Receiving the reward is the sign that the task counts; the kill follows right after it.
        var coins = (await client.SkipTo<UpdateAssetRsp>()).assets[0].assetNum;
        // Leaves the server no chance to save anything on its way out, so what it has acknowledged
        // must already be stored.
        process.Kill();
        // The old process has to be gone before another one uses the folder.
        await process.WaitForExitAsync(TestContext.Current.CancellationToken);
        client.Dispose();
        web.Dispose();

        (process, client, web) = await Launch("User.login");
        Assert.Equal(role, Assert.Single((await client.Request<RoleListRsp>(new RoleListReq())).rolelist).id);
        await client.Enter(role, coins);
        Assert.Equal([1], (await client.SkipTo<TaskInitRsp>()).finishList);
        Assert.Equal((30, seen), (seen.X, (await client.SkipTo<EnterDupRsp>()).role!.pos.ToVector()));
        client.Send(new WaitForStartReq());
        client.Send(new FinishTaskReq { taskId = 1 });
        // A finished task stays finished, so its reward cannot be collected twice.
        Assert.NotEqual(0, (await client.SkipTo<FinishTaskRsp>()).errCode);

        // The server exits with its parent process and notifies its clients.
        process.StandardInput.Close();
        await client.SkipTo<ServerStopRsp>();
        Assert.True(await client.IsClosed());
        client.Dispose();
        web.Dispose();
        await process.WaitForExitAsync(TestContext.Current.CancellationToken);
        // Zero shows that the server ended by itself.
        Assert.Equal(0, process.ExitCode);
        folder.Delete(recursive: true);

        async Task<(Process, Client, WebClient)> Launch(string method)
        {
            var program = Path.Combine(AppContext.BaseDirectory, "vorn-server");
            var process = Process.Start(new ProcessStartInfo(program, ["--data", folder.FullName, "--world", world])
            {
                RedirectStandardInput = true,
                RedirectStandardOutput = true,
            })!;
            // A line such as "ready game=5001 web=5002" splits into five parts, with the ports at
            // index 2 and 4.
            var ports = (await process.StandardOutput.ReadLineAsync())!.Split(' ', '=');
            Assert.Equal(("ready", "game", "web"), (ports[0], ports[1], ports[3]));
            var web = new WebClient(int.Parse(ports[4]), folder.FullName);
            var client = new Client(int.Parse(ports[2]));
            // Fails at once if the sign-in is refused, before a caller relies on the client.
            Assert.Equal(0, (await client.Request<AuthRsp>(new AuthReq { token = await web.GetToken(method, "Mira") })).errCode);
            return (process, client, web);
        }
    }
}
