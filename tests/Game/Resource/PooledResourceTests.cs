/*
 * Checks how a resource factory shares, copies, pools and destroys textures, and who may change a
 * material. Orders go through the nested Pool, which counts the loads that it passes on to
 * TextureLab, so a test can tell a new load from a reuse. Delivered resources collect in the
 * loaded list in order of delivery. A load completes when the stage steps, while pooled entries
 * expire in the factory's own Update, so Wait runs both.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.Game.Tests;

public sealed class PooledResourceTests : IDisposable
{
    /// <summary>A factory that pools returned textures.</summary>
    sealed class Pool : ResFactory<Res<Texture>, Texture>
    {
        public int Loads { get; private set; }

        protected override void SendReqToLab(ResRequest req)
        {
            Loads++;
            TextureLab.Instance.RequestRes(req);
        }

        protected override void ClearAssetBundle(string resPath) => TextureLab.Instance.RemoveResRefDirectly(resPath);
    }

    readonly ContentStage content = new();
    readonly Pool pool = new();
    readonly List<Res<Texture>> loaded = [];

    public PooledResourceTests() => content.Install("tex/a.bndl", ("a", "texture", content.Texture()));

    GameStage Stage => content.Stage;

    public void Dispose() => content.Dispose();

    void Order(bool canChange, int times = 1)
    {
        for (var i = 0; i < times; i++) pool.OrderRes("tex/a.bndl", loaded.Add, canChange);
    }

    /// <summary>Advances time, then runs the expiry check.</summary>
    void Wait(float seconds)
    {
        Stage.Step(seconds);
        pool.Update();
    }

    [Fact]
    public void Requests_for_one_name_share_one_load_unless_they_need_a_writable_copy()
    {
        Order(canChange: false, times: 2);
        Order(canChange: true, times: 2);
        Stage.Step();
        // The texture is loaded by now, so this order and the next are delivered within the call,
        // without another step.
        Order(canChange: true);
        Order(canChange: false);
        Assert.Equal(1, pool.Loads);
        // Copies are delivered before the shared instance; later copies are cloned from copies.
        Assert.Equal("0 1 2 2 3 2", string.Join(" ", loaded.Select(res => res.UID)));
        Assert.Equal(4, loaded.Select(res => res.Value).Distinct().Count());
        // Three of the orders asked for the shared instance, number 2, hence three references. The
        // writable copies are counted separately.
        Assert.Equal((3u, false, "a"), (loaded[2].RefCount, loaded[2].Changeable, loaded[2].Name));
    }

    [Fact]
    public void Pool_reuses_the_newest_entry_first_and_destroys_the_oldest_first()
    {
        Order(canChange: true, times: 3);
        Stage.Step();
        var (first, second, third) = (loaded[0], loaded[1], loaded[2]);
        // The third is returned twice, which must neither log an error nor pool it twice.
        foreach (var res in new[] { first, second, third, third }) pool.RecycleRes(res);
        Order(canChange: false);
        Assert.Same(third, loaded[^1]);
        // A former writable copy serves as the shared instance once it is reused, so it loses its
        // Changeable flag.
        Assert.Equal((1u, false), (third.RefCount, third.Changeable));

        Wait(101);
        // Both entries were returned in the same frame and are equally old, yet one check destroys
        // just the first. The second goes in the next check.
        Assert.Equal((ResStatus.Destoryed, ResStatus.Recycled), (first.Status, second.Status));
        pool.RecycleRes(first);
        Assert.Contains("该资源是非管理资源(uid:0 name:a)", Assert.Single(Stage.Errors));
        Wait(61);
        Assert.Null(second.Value);
        Assert.NotNull(third.Value);
    }

    [Fact]
    public void Failed_name_is_not_retried_until_a_reset()
    {
        pool.OrderRes("tex/lost.bndl", loaded.Add);
        Wait(61);
        // The failure is remembered: this order logs the error again but sends no second load.
        pool.OrderRes("tex/lost.bndl", loaded.Add);
        Assert.Equal(2, Stage.Errors.Count(error => error == "[资源]资源加载超时！(name:lost time:15秒)"));
        Assert.Equal(1, pool.Loads);
        pool.Reset();
        pool.OrderRes("tex/lost.bndl", loaded.Add);
        Assert.Equal(2, pool.Loads);
        Assert.Empty(loaded);
    }

    [Fact]
    public void Only_the_owner_of_a_material_changes_it()
    {
        var shader = new Shader
        {
            Name = "test",
            Properties = new Dictionary<string, ShaderProperty>
            {
                ["_Float1"] = new(ShaderPropertyKind.Float, default),
                ["_Color0"] = new(ShaderPropertyKind.Color, default),
                ["_Speed"] = new(ShaderPropertyKind.Float, default),
            },
        };
        var res = new MaterialRes { Value = new Material(shader), Name = "m" };
        // Changeable is still false, so the call logs an error and leaves the values alone.
        res.SetProperty(["_Float1", "_Color0"], ["1", "1,1,1"]);
        Assert.Equal("[资源]材质(name:m uid:0)属性不能被修改！", Assert.Single(Stage.Errors));
        res.Changeable = true;
        // _Speed stays at 0 although the shader declares it, and _Float9, which the shader lacks,
        // is ignored.
        res.SetProperty(["_Float1", "_Color0", "_Speed", "_Float9"], ["0.5", "1,0.5,0", "1", "1"]);
        // Text that is not a number leaves the previous value, 0.5, in place.
        res.SetProperty("_Float1", "much");
        Assert.Equal((0.5f, 0f), (res.Value.GetFloat("_Float1"), res.Value.GetFloat("_Speed")));
        Assert.Equal(new Color(1, 0.5f, 0), res.Value.GetColor("_Color0"));
    }
}
