/*
 * Draws the quads with MonoGame's SpriteBatch and times them. DrawQuads runs one whole game frame,
 * in which the framework calls Draw. As Draw has a fixed signature, the fields count and submit
 * carry the number of quads in and the time out.
 */
using System.Diagnostics;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Vorn.Bench;

sealed class MonoGameWindow : Game, IContestant
{
    readonly SpriteBatch batch;
    readonly Texture2D white;
    int count;
    double submit;

    public MonoGameWindow()
    {
        _ = new GraphicsDeviceManager(this)
        {
            PreferredBackBufferWidth = 720,
            PreferredBackBufferHeight = 1280,
            SynchronizeWithVerticalRetrace = false,
        };
        IsFixedTimeStep = false;
        // Creates the graphics device that the lines below need. Its Draw sees a count of 0 and
        // returns before it touches the batch, which is still null.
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

    protected override void Draw(GameTime gameTime)
    {
        GraphicsDevice.Clear(Color.Black);
        if (count == 0) return;
        var start = Stopwatch.GetTimestamp();
        batch.Begin();
        for (var i = 0; i < count; i++)
        {
            batch.Draw(
                white, new Vector2(i % 700, i / 10), null, Color.White, i * 0.1f, new Vector2(0.5f), 1,
                SpriteEffects.None, 0);
        }
        // The batch collects the quads until End sends them to the device, so the time is taken
        // after it.
        batch.End();
        submit = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    protected override void Dispose(bool disposing)
    {
        batch.Dispose();
        white.Dispose();
        base.Dispose(disposing);
    }
}
