/*
 * Feeds arithmetic text to Evaluator.Eval and checks the decimal results: % binds tighter than *,
 * so 2*7%4 is 2*(7%4) = 6, and operators of equal rank group from the left.
 */
using System.Globalization;
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class EvaluatorTests
{
    /// <summary>
    /// A malformed number counts as 0 without voiding the rest: 1.2.3+4 gives 4.
    /// </summary>
    [Theory]
    [InlineData("1+2*3", "7")]
    [InlineData("(1+2)*3", "9")]
    [InlineData("7%4*2", "6")]
    [InlineData("2*7%4", "6")]
    [InlineData("10-4-3", "3")]
    [InlineData("8/4/2", "1")]
    [InlineData("2+3*4%3-8/2*2", "-3")]
    [InlineData(" 1 + 2 ", "3")]
    [InlineData("0.1+0.2", "0.3")]
    [InlineData("10/4", "2.5")]
    [InlineData("((2))", "2")]
    [InlineData("2*(3-(4-5))*2", "16")]
    [InlineData("1.2.3+4", "4")]
    public void Expressions_are_evaluated_exactly(string text, string value) =>
        Assert.Equal(decimal.Parse(value, CultureInfo.InvariantCulture), Evaluator.Eval(text));

    /// <summary>
    /// Failure shows only as 0, just like a true zero. There is no unary minus, and the last case
    /// overflows decimal's largest value.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("1 2")]
    [InlineData("-5")]
    [InlineData("3*")]
    [InlineData("2--1")]
    [InlineData("()")]
    [InlineData("(1+2")]
    [InlineData("1+2)")]
    [InlineData("2(3)")]
    [InlineData("(2)3")]
    [InlineData("5/(2-2)")]
    [InlineData("5%0")]
    [InlineData("79228162514264337593543950335*2")]
    public void Invalid_expression_returns_0(string text) => Assert.Equal(0, Evaluator.Eval(text));

    [Fact]
    public void Parentheses_may_be_nested_deeply()
    {
        // Recursion per parenthesis could exhaust the stack, which .NET code cannot catch.
        var text = new string('(', 100_000) + "7" + new string(')', 100_000);
        Assert.Equal(7, Evaluator.Eval(text));
    }
}
