/*
 * Checks how animated SVG drawings are rendered and how a film source and its drawing become an
 * mp4. The first test renders single frames with AnimatedSvg and finds the square by its first
 * dark pixel; the second runs the packer and decodes its video with ffmpeg. Both take their
 * picture from Drawing, which puts the given animation element on the outer group.
 */
using System.Text;
using Vorn.Engine.Platform.Media;

namespace Vorn.Packing.Tests;

public sealed class FilmTests
{
    /// <summary>
    /// Left open, so that a caller can add attributes before it closes the element with "/&gt;".
    /// </summary>
    const string Move = """<animateTransform attributeName="transform" type="translate" from="0 0" to="8 0" dur="1s" """;

    /// <summary>A black square of 2 x 2 pixels, defined outside the frame, which its groups place at the left edge.</summary>
    static string Drawing(string animation) => $"""
        <svg xmlns="http://www.w3.org/2000/svg" width="16" height="2" >
          <defs><rect id="square" x="-5" width="1" height="1"/></defs>
          <g>{animation}
            <g transform="translate(10 0) scale(2)"><g>
              <animate attributeName="opacity" values="1;1;0" keyTimes="0;.9;1" dur="10s"/><use href="#square"/>
            </g></g>
          </g>
        </svg>
        """;

    [Theory]
    [InlineData("", 0.5f, 4)]
    [InlineData("", 3, 8)]
    [InlineData("", 10, -1)]
    [InlineData("begin='-.25s' repeatCount='indefinite'", 2, 2)]
    [InlineData("calcMode='spline' keySplines='1 0 1 0'", 0.875f, 1)]
    public void Groups_move_and_fade(string attributes, float time, int x)
    {
        using var svg = new AnimatedSvg(Encoding.UTF8.GetBytes(Drawing($"{Move} {attributes}/>")));
        // The square touches the top row, so its first dark byte lies there, and dividing by four
        // bytes per pixel gives x. The spline case: the curve reaches time 0.875 at its parameter
        // 0.5, where the progress is 0.5³ = 0.125, and 8 * 0.125 = 1. With begin -.25s, time 2 is
        // 0.25 into a repeat, so x = 2.
        var firstDark = svg.Render(time).IndexOfAnyInRange((byte)0, (byte)100);
        Assert.Equal(x, firstDark < 0 ? -1 : firstDark / 4);
    }

    [Fact]
    public void A_film_has_its_frames_and_is_not_encoded_again_and_an_unsupported_animation_is_reported()
    {
        using var workspace = new PackWorkspace();
        workspace.Write("video/a.film", "length .5\nsound\n  tone 440");
        workspace.Write("video/a.svg", Drawing($"{Move}/>"));
        Assert.Empty(workspace.Pack().Problems);
        Assert.Equal("video/a.mp4", Assert.Single(workspace.Files().Keys));
        using var ffmpeg = Ffmpeg.Convert(["-i", $"{workspace.Output}/video/a.mp4", "-pix_fmt", "gray", "-f", "rawvideo", "-"]);
        // Half a second gives 12 frames of 16 x 2 pixels, with one byte per grey pixel.
        Assert.Equal(12 * 16 * 2, ffmpeg.Finish().Length);
        Assert.Equal(0, workspace.Pack().Packed);

        workspace.Write("video/a.svg", Drawing("""<animate attributeName="fill" from="0" to="1" dur="1s"/>"""));
        var problem = Assert.Single(workspace.Pack().Problems);
        // Drawing puts the animation on its third line.
        Assert.Equal(("video/a.svg", 3), (problem.Path, problem.Line));
    }
}
