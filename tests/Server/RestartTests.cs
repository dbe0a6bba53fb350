using System.Diagnostics;
using CusProtobuf;

namespace Vorn.Server.Tests;

public sealed class RestartTests
{
    [Fact]
    public async Task Killed_server_restarts_without_data_loss()
    {
        var folder = Directory.CreateTempSubdirectory("vorn-server-");
        var (process, client, web) = await Launch("User.register");
        var role = (await client.Request<CreateRoleRsp>(new CreateRoleReq { nick = "云清歌", roleType = 1, sex = 2 })).roleId;
        process.Kill();
        await process.WaitForExitAsync(TestContext.Current.CancellationToken);
        client.Dispose();
        web.Dispose();
        // Simulate a kill in the middle of writing a journal line.
        File.AppendAllText(Path.Combine(folder.FullName, "journal"), "\n{\"table\":\"roles\",\"id\":1,\"rec");

        (process, client, web) = await Launch("User.login");
        Assert.Equal(role, Assert.Single((await client.Request<RoleListRsp>(new RoleListReq())).rolelist).id);

        // The server exits with its parent process and notifies its clients.
        process.StandardInput.Close();
        await client.Receive<ServerStopRsp>();
        Assert.True(await client.IsClosed());
        client.Dispose();
        web.Dispose();
        await process.WaitForExitAsync(TestContext.Current.CancellationToken);
        Assert.Equal(0, process.ExitCode);
        folder.Delete(recursive: true);

        async Task<(Process, Client, WebClient)> Launch(string method)
        {
            var program = Path.Combine(AppContext.BaseDirectory, "vorn-server");
            var process = Process.Start(new ProcessStartInfo(program, ["--data", folder.FullName])
            {
                RedirectStandardInput = true,
                RedirectStandardOutput = true,
            })!;
            var ports = (await process.StandardOutput.ReadLineAsync())!.Split(' ', '=');
            Assert.Equal(("ready", "game", "web"), (ports[0], ports[1], ports[3]));
            var web = new WebClient(int.Parse(ports[4]), folder.FullName);
            var client = new Client(int.Parse(ports[2]));
            Assert.Equal(0, (await client.Request<AuthRsp>(new AuthReq { token = await web.GetToken(method, "Mira") })).errCode);
            return (process, client, web);
        }
    }
}
