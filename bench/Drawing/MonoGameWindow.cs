using System.Diagnostics;
using System.Runtime.InteropServices;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Vorn.Bench;

sealed partial class MonoGameWindow : Game, IBenchWindow
{
    readonly SpriteBatch batch;
    readonly Texture2D white;
    MonoGameCrowd? crowd;
    int count;
    double submit;

    public MonoGameWindow()
    {
        _ = new GraphicsDeviceManager(this) { SynchronizeWithVerticalRetrace = false };
        IsFixedTimeStep = false;
        RunOneFrame();
        batch = new SpriteBatch(GraphicsDevice);
        white = new Texture2D(GraphicsDevice, 1, 1);
        white.SetData([Color.White]);
    }

    public FrameTimes DrawQuads(int quads)
    {
        count = quads;
        return RunFrame();
    }

    public FrameTimes DrawFigures()
    {
        crowd ??= new MonoGameCrowd(GraphicsDevice, white);
        return RunFrame();
    }

    /// <summary>Shows the window; MonoGame does so only in Run, which is never called here.</summary>
    protected override void Initialize()
    {
        base.Initialize();
        SDL_ShowWindow(Window.Handle);
    }

    protected override void Draw(GameTime gameTime)
    {
        var start = Stopwatch.GetTimestamp();
        GraphicsDevice.Clear(Color.Black);
        if (crowd != null)
        {
            crowd.Draw();
        }
        else if (count > 0)
        {
            // Our time for quads starts after the clear too.
            start = Stopwatch.GetTimestamp();
            SubmitQuads();
        }
        submit = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    protected override void Dispose(bool disposing)
    {
        crowd?.Dispose();
        batch.Dispose();
        white.Dispose();
        base.Dispose(disposing);
    }

    FrameTimes RunFrame()
    {
        var start = Stopwatch.GetTimestamp();
        RunOneFrame();
        return new FrameTimes(submit, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
    }

    void SubmitQuads()
    {
        batch.Begin();
        for (var i = 0; i < count; i++)
        {
            batch.Draw(
                white, new Vector2(i % 700, i % 470), null, Color.White, i * 0.1f, new Vector2(0.5f), 1,
                SpriteEffects.None, 0);
        }
        batch.End();
    }

    [LibraryImport("libSDL2-2.0.so.0")]
    private static partial void SDL_ShowWindow(nint window);
}
