using System.Globalization;

namespace Vorn.Core;

/// <summary>Evaluates expressions of decimal numbers, + - * / % and parentheses. Other characters act as spaces.</summary>
public static class Evaluator
{
    /// <summary>Returns 0 for a malformed expression, a division by zero or an overflow.</summary>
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

    /// <summary>A single-pass shunting-yard evaluator.</summary>
    sealed class Calculation
    {
        const string Digits = "0123456789.";

        readonly Stack<decimal> numbers = new();

        /// <summary>Pending operators; null marks an open parenthesis.</summary>
        readonly Stack<Operation?> operators = new();

        /// <summary>The input so far ends with a number or a closing parenthesis.</summary>
        bool afterOperand;

        /// <returns>Null for a malformed expression.</returns>
        public decimal? Run(string text)
        {
            for (var rest = text.AsSpan(); !rest.IsEmpty;)
            {
                var digits = rest.IndexOfAnyExcept(Digits);
                if (digits < 0) digits = rest.Length;
                var isValid = digits > 0 ? AddNumber(rest[..digits]) : AddSymbol(rest[0]);
                if (!isValid) return null;
                rest = rest[Math.Max(digits, 1)..];
            }
            return afterOperand && !ApplyPending() ? numbers.Pop() : null;
        }

        /// <summary>An invalid number such as "1.2.3" counts as 0.</summary>
        bool AddNumber(ReadOnlySpan<char> digits)
        {
            if (afterOperand) return false;
            decimal.TryParse(digits, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var number);
            numbers.Push(number);
            return afterOperand = true;
        }

        bool AddSymbol(char symbol)
        {
            switch (symbol)
            {
                case '(':
                    operators.Push(null);
                    return !afterOperand;
                case ')':
                    return afterOperand && ApplyPending();
            }
            if (OperationFor(symbol) is not { } operation) return true;
            if (!afterOperand) return false;
            while (operators.TryPeek(out var before) && before?.PrioRity <= operation.PrioRity) Apply(operators.Pop()!);
            operators.Push(operation);
            afterOperand = false;
            return true;
        }

        /// <summary>Applies the operators back to the last open parenthesis and closes it.</summary>
        /// <returns>Whether an open parenthesis was found.</returns>
        bool ApplyPending()
        {
            while (operators.TryPop(out var operation))
            {
                if (operation == null) return true;
                Apply(operation);
            }
            return false;
        }

        static Operation? OperationFor(char symbol) => symbol switch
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
