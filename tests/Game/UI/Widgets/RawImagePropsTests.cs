/*
 * Checks that a flat list of numbers becomes a model description: width, height and kind come
 * first, and the kind decides how the rest is read. Unsupported kinds and lists that are too short
 * must give null.
 */
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class RawImagePropsTests
{
    /// <summary>Every model kind that needs no player: a dialogue speaker, an entity, and a character with equipment.</summary>
    [Theory]
    [InlineData("90 80 1 7 1 2 3 0 0 4 1 5 6 40 8 9", "90x80 7 Far 0°", "2 3 4 True 5 <9, 8, 6> 40°")]
    [InlineData("90 80 3 7 4550", "90x80 7 Far 45.5°", "0 0 0 False 0 <0, 0, 0> 0°")]
    [InlineData("0 80 5 900 0 7 0 0 0 0 0 2 3 0 0 0 4 1 5 6 40 8 9", "8x80 7 Near 9°", "2 3 4 True 5 <9, 8, 6> 40°")]
    [InlineData("90 80 2", null, null)]
    [InlineData("90 80 9", null, null)]
    [InlineData("90", null, null)]
    public void Props_are_parsed_into_a_model_description(string numbers, string? model, string? looks)
    {
        using var stage = new GameStage();
        var described = new RawImageProps([.. numbers.Split(' ').Select(int.Parse)]).Describe(player: null);
        Assert.Equal(model == null, described == null);
        if (described is not { } it) return;
        // Kinds 3 and 5 give the angle in hundredths of a degree, so 4550 becomes 45.5.
        Assert.Equal(model, FormattableString.Invariant($"{it.width}x{it.height} {it.entityID} {it.previewCamType} {it.angle}°"));
        // The camera position is assembled from scattered entries: 6 40 8 9 gives <9, 8, 6> with a
        // field of view of 40.
        var actual = $"{it.fowingLightId} {it.fantasyID} {it.aniType} {it.isAniLoop} {it.mountID} {it.camerPos} {it.camFOV}°";
        Assert.Equal(looks, actual);
    }
}
