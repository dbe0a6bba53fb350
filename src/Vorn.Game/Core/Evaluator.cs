using System.Globalization;

namespace Vorn.Core;

/// <summary>Works out short texts of decimal numbers, the operators + - * / % and parentheses. Other characters count as blanks.</summary>
public static class Evaluator
{
    /// <summary>The value of a text; 0 when it is no whole expression, divides by zero or leaves the range of decimal numbers.</summary>
    public static decimal Eval(string str)
    {
        try
        {
            return new Calculation().Run(str) ?? 0;
        }
        catch (ArithmeticException)
        {
            return 0;
        }
    }

    /// <summary>Operators with a lower priority are applied first, equal ones from left to right.</summary>
    public class Operation
    {
        public virtual int PrioRity { get; set; } = 99; // sic

        public virtual decimal OperationResult(decimal a, decimal b) => 0;
    }

    public class ModOperation : Operation
    {
        public override int PrioRity => 97;

        public override decimal OperationResult(decimal a, decimal b) => a % b;
    }

    public class MultipOperation : Operation // sic
    {
        public override int PrioRity => 98;

        public override decimal OperationResult(decimal a, decimal b) => a * b;
    }

    public class DivOperation : Operation
    {
        public override int PrioRity => 98;

        public override decimal OperationResult(decimal a, decimal b) => a / b;
    }

    public class AddOperation : Operation
    {
        public override decimal OperationResult(decimal a, decimal b) => a + b;
    }

    public class SubOperation : Operation
    {
        public override decimal OperationResult(decimal a, decimal b) => a - b;
    }

    /// <summary>Reads a text once; an operator waits until no later one can come before it.</summary>
    sealed class Calculation
    {
        const string Digits = "0123456789.";

        readonly Stack<decimal> numbers = new();

        /// <summary>Null stands for a parenthesis that is still open.</summary>
        readonly Stack<Operation?> waiting = new();

        /// <summary>What has been read ends with a number or a closed parenthesis.</summary>
        bool complete;

        /// <returns>Null for a text that is no expression.</returns>
        public decimal? Run(string text)
        {
            for (var rest = text.AsSpan(); !rest.IsEmpty;)
            {
                var digits = rest.IndexOfAnyExcept(Digits);
                if (digits < 0) digits = rest.Length;
                var fits = digits > 0 ? AddNumber(rest[..digits]) : AddSign(rest[0]);
                if (!fits) return null;
                rest = rest[Math.Max(digits, 1)..];
            }
            return complete && !ApplyWaiting() ? numbers.Pop() : null;
        }

        /// <summary>Digits that make no number, such as "1.2.3", count as 0.</summary>
        bool AddNumber(ReadOnlySpan<char> digits)
        {
            if (complete) return false;
            decimal.TryParse(digits, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var number);
            numbers.Push(number);
            return complete = true;
        }

        bool AddSign(char sign)
        {
            switch (sign)
            {
                case '(':
                    waiting.Push(null);
                    return !complete;
                case ')':
                    return complete && ApplyWaiting();
            }
            if (OperationFor(sign) is not { } operation) return true;
            if (!complete) return false;
            while (waiting.TryPeek(out var before) && before?.PrioRity <= operation.PrioRity) Apply(waiting.Pop()!);
            waiting.Push(operation);
            complete = false;
            return true;
        }

        /// <summary>Applies the operators back to the last open parenthesis and closes it.</summary>
        /// <returns>Whether there was one.</returns>
        bool ApplyWaiting()
        {
            while (waiting.TryPop(out var operation))
            {
                if (operation == null) return true;
                Apply(operation);
            }
            return false;
        }

        static Operation? OperationFor(char sign) => sign switch
        {
            '%' => new ModOperation(),
            '*' => new MultipOperation(),
            '/' => new DivOperation(),
            '+' => new AddOperation(),
            '-' => new SubOperation(),
            _ => null,
        };

        void Apply(Operation operation)
        {
            var second = numbers.Pop();
            numbers.Push(operation.OperationResult(numbers.Pop(), second));
        }
    }
}
