/*
 * Runs the server without a network or real time: clients hand their requests straight to it, and
 * time passes only in Wait. The folder, clock and settings outlive a restart, so stored data and
 * the time carry over to the new server. Clients keep the server they were created with, so after
 * Restart they have to be replaced through Return or Join. Dispose stops the server before it
 * deletes the folder.
 */
using System.Net;
using System.Numerics;
using System.Text.Json;
using CusProtobuf;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Primitives;

namespace Vorn.Server.Tests;

/// <summary>A stepped server on the <see cref="TestWorld"/>, whose clients only record what they receive.</summary>
sealed class MapStage : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vorn-maps-");
    readonly ManualClock clock = new();
    readonly Settings settings;

    public MapStage(int bots = 0, int seed = 1)
    {
        settings = new Settings { Folder = folder.FullName, World = TestWorld.Write(folder.FullName), Bots = bots };
        Server = new SteppedServer(settings, clock, seed);
    }

    public SteppedServer Server { get; private set; }

    /// <summary>
    /// Read through Server on each use, so it follows a restart.
    /// </summary>
    public Simulation Simulation => Server.Core.Simulation!;

    /// <summary>Registers an account and a role of that name, and enters the field.</summary>
    /// <param name="loads">False leaves the client on its loading screen.</param>
    public async Task<RecordingClient> Join(string name, int realm = 1, bool loads = true)
    {
        var client = new RecordingClient(Server, name);
        client.Request(new AuthReq { token = await GetToken("User.register", name), entryId = realm });
        client.Request(new CreateRoleReq { nick = name, roleType = 1 });
        client.Request(new SelectRoleReq { id = client.Last<CreateRoleRsp>().roleId });
        // Without this request the role is in the map, but its client still counts as loading.
        if (loads) client.Request(new WaitForStartReq());
        return client;
    }

    /// <summary>Signs in again, and selects the role that <see cref="Join"/> has created.</summary>
    public async Task<RecordingClient> Return(string name)
    {
        // Signs in with entryId 1, the default realm of Join, and takes the first role. It sends
        // no WaitForStartReq, so the client is left on its loading screen.
        var client = new RecordingClient(Server, name);
        client.Request(new AuthReq { token = await GetToken("User.login", name), entryId = 1 });
        client.Request(new SelectRoleReq { id = client.Last<AuthRsp>().rolelist[0].id });
        return client;
    }

    /// <summary>Replaces the server with a new one on the same data folder.</summary>
    public void Restart()
    {
        // The old server has to let go of the folder before the new one opens it.
        Server.Dispose();
        Server = new SteppedServer(settings, clock);
    }

    /// <summary>Adds a monster this far east and north of the client's character.</summary>
    public Monster Spawn(uint kind, RecordingClient near, float east, float north = 0, bool thinks = false)
    {
        var position = near.Character.Position + new Vector3(east, 0, north);
        var monster = Simulation.Population.SpawnMonster(near.Character.Map, new Spawn(0, position, 0, 1, kind, 0));
        // Taken away before the first step, so that the monster does not act on its own during the
        // wait.
        if (!thinks) monster.Brain = null;
        Wait(0.1);
        return monster;
    }

    /// <summary>
    /// Deals the blow directly, without a cast or an attack by the monster's brain.
    /// </summary>
    public void Hurt(Creature attacker, Creature target, float power) =>
        Simulation.Fights.Damage.Deal(attacker, target, new Blow(power));

    public void Wait(double seconds)
    {
        // Rounded because the quotient can fall just short: 0.3 / 0.1 gives 2.9999999999999996,
        // and cutting that off would lose a tick. Zero seconds run no tick.
        for (var ticks = Math.Round(seconds / Simulation.TickInterval.TotalSeconds); ticks > 0; ticks--)
        {
            // The clock moves first and by one tick, so the server catches up in single steps
            // rather than in one leap.
            clock.Elapsed += Simulation.TickInterval;
            Server.CatchUp();
        }
    }

    public void Dispose()
    {
        Server.Dispose();
        folder.Delete(recursive: true);
    }

    async Task<string> GetToken(string method, string account)
    {
        var fields = new Dictionary<string, string>
        {
            ["method"] = method,
            ["account"] = account,
            ["password"] = "sesame",
        };
        // Signed last, over the three fields above; the signature is not part of what it signs.
        fields["sign"] = WebClient.Sign(fields, folder.FullName);
        var form = new FormCollection(fields.ToDictionary(field => field.Key, field => new StringValues(field.Value)));
        var response = await Server.Core.BackEnd.Dispatch(form, IPAddress.Loopback);
        // Goes through JSON to read the token by name. A response without one throws here.
        return JsonSerializer.SerializeToElement(response.Data).GetProperty("token").GetString()!;
    }

    sealed class ManualClock : TimeProvider
    {
        public TimeSpan Elapsed { get; set; }

        /// <summary>
        /// With this frequency a timestamp is a count of TimeSpan ticks, so Elapsed needs no
        /// conversion: one second is 10,000,000 in both.
        /// </summary>
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => Elapsed.Ticks;

        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch + Elapsed;
    }
}
