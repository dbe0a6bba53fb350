using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>
/// Which areas receive a touch. An area is written "name level x" and covers 10 x 10 pixels from x. After the level, "!" means
/// inactive, "m" receives moves, and "o" receives only presses outside the area. Touches are "+finger x" (press), "*finger x"
/// (second press of a double click), "~finger x" (move) and "-finger x" (release). Expected results list each area with its
/// event.
/// </summary>
public sealed class TouchDispatchTests : IDisposable
{
    readonly GameStage stage = new();
    readonly UISelection touches = new();
    readonly List<string> received = [];

    public TouchDispatchTests() => touches.Init();

    public void Dispose() => stage.Dispose();

    [Theory]
    // The lowest level takes the press, and every area hit on that level receives it.
    [InlineData("a 50 0, b 50 0, c 70 0", "+0 5 -0 5", "a press, b press, a release, b release")]
    [InlineData("a 166 0, b 166 0, c 1 0", "+0 5", "a press, b press")]
    [InlineData("a 50! 0, b 70 0", "+0 5", "b press")]
    // An area that is not hit still blocks the press for all later grades (groups of twenty levels).
    [InlineData("a 50 20, b 55 0, c 70 0", "+0 5", "b press")]
    [InlineData("a 50 20, c 70 0, o 50o 40, p 70o 40", "+0 5", "o outside")]
    [InlineData("a 50! 20, c 70 0", "+0 5", "c press")]
    // Leaving an area cancels the touch, unless the area receives moves.
    [InlineData("a 50 0", "+0 5 ~0 5 ~0 15 -0 15", "a press, a cancel")]
    [InlineData("a 50m 0", "+0 5 ~0 15 -0 15", "a press, a move, a cancel")]
    [InlineData("a 50m 0", "+0 5 ~1 5 -1 5 ~0 6 -0 6", "a press, a move, a release")]
    // Areas that listen for outside presses: a press outside all of them, and inside one.
    [InlineData("o 50o 20, p 50o 40", "+0 5 -0 5", "o outside, p outside")]
    [InlineData("o 50o 20, p 90o 0", "+0 5", "o outside")]
    [InlineData("o 50o 0, p 50o 40", "+0 5 -0 5", "")]
    // The scene receives a release only when nothing else was touched.
    [InlineData("s 165 0", "+0 5 -0 5", "s press, s release")]
    [InlineData("s 165 0, a 166 0", "+0 5 -0 5", "a press, a release")]
    [InlineData("s 165 0", "+0 5 -1 5 -0 15", "s press, s release")]
    // Two fingers zoom instead of touching; their earlier presses are dropped.
    [InlineData("s 165 0", "+0 5 +1 6 ~0 4 ~1 8 -0 4 -1 8", "s press, s press, zoom -, zoom -")]
    [InlineData("s 165 0", "+0 5 +1 6 ~0 4 -0 4 -1 6 +0 5 -0 5", "s press, s press, zoom -, s press, s release")]
    [InlineData("s 165 0", "+0 5 +1 6 ~0 4 -0 4 ~1 6 -1 6", "s press, s press, zoom -, s release")]
    [InlineData("a 50 0", "+0 5 +1 40 +2 50 ~1 41 ~2 80", "a press, zoom +, zoom -")]
    public void Touches_are_dispatched_to_the_expected_areas(string areas, string actions, string expected)
    {
        touches.RegistZoomCallback(change => received.Add(change < 0 ? "zoom -" : "zoom +"));
        foreach (var area in areas.Split(", ")) Add(area.Split(' '));
        Act(actions);
        Assert.Equal(expected, string.Join(", ", received));
    }

    [Theory]
    // The first click has opened or closed a panel.
    [InlineData("a 50 0", "b 50 0", "")]
    [InlineData("a 50 0, b 70 0", "b 70 0", "")]
    [InlineData("a 150 0, scene 165 0", "scene 165 0", "")]
    [InlineData("a 50 0", "o 50o 20", "")]
    // The first click has narrowly missed the button.
    [InlineData("a 150 20, scene 165 0", "a 150 0, scene 165 0", "a press, a release")]
    // The panel has registered its areas again, or a list has replaced its cells.
    [InlineData("a 50 0", "a 50 0", "a press, a release")]
    [InlineData("cell 50 0, list 50 0", "new 50 0, list 50 0", "new press, list press, new release, list release")]
    [InlineData("scene 165 0", "scene 165 0", "scene press, scene release")]
    public void Second_press_of_a_double_click_ignores_what_the_first_has_opened_or_uncovered(
        string before, string after, string expected)
    {
        var old = before.Split(", ").Select(area => Add(area.Split(' '))).ToList();
        Act("+0 5 -0 5");
        old.ForEach(touches.RemoveUITriggerAera);
        received.Clear();
        foreach (var area in after.Split(", ")) Add(area.Split(' '));
        Act("*0 5 -0 5");
        Assert.Equal(expected, string.Join(", ", received));
    }

    [Fact]
    public void Clicks_that_go_on_reach_a_panel_that_has_opened_under_them()
    {
        var old = Add("a", "50", "0");
        Act("+0 5 -0 5");
        touches.RemoveUITriggerAera(old);
        Add("b", "50", "0");
        for (var click = 0; click < 4; click++)
        {
            stage.Step(0.25f);
            Act("*0 5 -0 5");
        }
        Assert.Equal("a press, a release, b press, b release", string.Join(", ", received));
    }

    [Fact]
    public void Callbacks_may_remove_areas_or_throw()
    {
        var first = Add("a", "50", "0");
        var second = Add("b", "50", "0");
        var third = Add("c", "50", "0");
        first.OnRelease = (_, _) => touches.RemoveUITriggerAera(second);
        third.OnPress = (_, _) => throw new InvalidOperationException("script");
        Act("+0 5 -0 5 +0 5 -0 5");
        Assert.Equal("a press, b press, c release, a press, c release", string.Join(", ", received));
        Assert.Null(touches.GetTriggerArea("b"));
        Assert.Equal(2, stage.Errors.Count());
    }

    [Theory]
    [InlineData(0, -1)]
    [InlineData(1, 0)]
    [InlineData(20, 0)]
    [InlineData(21, 1)]
    [InlineData(160, 7)]
    [InlineData(161, -1)]
    public void Levels_are_grouped_in_grades_of_twenty(int level, int grade)
    {
        Assert.Equal(grade, UISelectionDepth.GetCanvasGrade(level));
        Add("guide", $"{Config.guideTriggerLevel}", "0");
        Assert.Equal(UISelectionDepth.DEPTH_MAX, touches.FindMaxLevel());
        Add("a", $"{level}", "0");
        if (level != Config.guideTriggerLevel) Assert.Equal(grade, touches.FindMaxLevel());
    }

    [Fact]
    public void Area_keeps_its_size_when_moved_and_includes_its_border()
    {
        var square = new UITriggerAera { IsActive = true };
        square.SetSquareArea("panel", "button", 50, new Vector2(0, 0), new Vector2(10, 20));
        square.Set2DPos(new Vector2(105, 210));
        Assert.Equal("panel|button", square.TriggerId);
        Assert.True(square.IsInAera(new Vector2(110, 200)) && !square.IsInAera(new Vector2(110.1f, 200)));
        var circle = new UITriggerAera();
        circle.SetRadiusArea("stick", 50, new Vector2(10, 10), 5);
        Assert.True(circle.IsInAera(new Vector2(15, 10)) && !circle.IsInAera(new Vector2(14, 14)));
        circle.checkClickInArea = static _ => false;
        Assert.False(circle.IsInAera(new Vector2(10, 10)));
        square.SetSquareArea("panel", null, 50, default, default);
        Assert.Single(stage.Errors);
    }

    UITriggerAera Add(params string[] area)
    {
        var (name, level, x) = (area[0], area[1], float.Parse(area[2], CultureInfo.InvariantCulture));
        var made = new UITriggerAera { IsActive = !level.Contains('!') };
        var number = int.Parse(level.TrimEnd('!', 'm', 'o'), CultureInfo.InvariantCulture);
        made.SetSquareArea(name, number, new Vector2(x, 0), new Vector2(x + 10, 10));
        made.ElementCid = name;
        if (level.Contains('o')) made.SetDelegate(null, null, null, Log("outside"));
        else made.SetDelegate(Log("press"), level.Contains('m') ? Log("move") : null, Log("release"), null, Log("cancel"));
        touches.RegistUITriggerAera(made);
        return made;
    }

    BaseDelegate<string, Vector2> Log(string what) => (id, _) => received.Add($"{id} {what}");

    void Act(string actions)
    {
        var words = actions.Split(' ');
        for (var i = 0; i < words.Length; i += 2)
        {
            var (finger, place) = (words[i][1] - '0', new Vector2(float.Parse(words[i + 1], CultureInfo.InvariantCulture), 5));
            if (words[i][0] is '+' or '*') touches.OnPress(place, finger, isDoubleClick: words[i][0] == '*');
            else if (words[i][0] == '~') touches.OnMove(place, finger);
            else touches.OnRelease(place, finger);
        }
    }
}
