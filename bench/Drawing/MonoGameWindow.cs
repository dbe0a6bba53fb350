using System.Diagnostics;
using System.Runtime.InteropServices;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Vorn.Bench;

sealed partial class MonoGameWindow : Game, IBenchWindow
{
    readonly SpriteBatch batch;
    readonly Texture2D white;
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
        var start = Stopwatch.GetTimestamp();
        RunOneFrame();
        return new FrameTimes(submit, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
    }

    /// <summary>Shows the window; MonoGame does so only in Run, which is never called here.</summary>
    protected override void Initialize()
    {
        base.Initialize();
        SDL_ShowWindow(Window.Handle);
    }

    protected override void Draw(GameTime gameTime)
    {
        GraphicsDevice.Clear(Color.Black);
        if (count == 0) return;
        var start = Stopwatch.GetTimestamp();
        batch.Begin();
        for (var i = 0; i < count; i++)
        {
            batch.Draw(
                white, new Vector2(i % 700, i % 470), null, Color.White, i * 0.1f, new Vector2(0.5f), 1,
                SpriteEffects.None, 0);
        }
        batch.End();
        submit = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    protected override void Dispose(bool disposing)
    {
        batch.Dispose();
        white.Dispose();
        base.Dispose(disposing);
    }

    [LibraryImport("libSDL2-2.0.so.0")]
    private static partial void SDL_ShowWindow(nint window);
}
