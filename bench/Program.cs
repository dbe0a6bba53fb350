using System.Globalization;
using Vorn.Bench;

// One of the two that compete in drawing, started by the subject below.
if (args is [Contestant.Word, var side])
{
    Contestant.Serve(side);
    return 0;
}

var subjects = new Dictionary<string, Func<IEnumerable<Result>>>
{
    ["messages"] = Messages.Run,
    ["scripts"] = Scripts.Run,
    ["drawing"] = Drawing.Run,
};

if (args.FirstOrDefault(name => !subjects.ContainsKey(name)) is { } unknown)
{
    Console.Error.WriteLine($"There is no subject \"{unknown}\", only: {string.Join(", ", subjects.Keys)}");
    return 2;
}

CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
var good = true;
Console.WriteLine("Ratios of our time to that of others, medians of rounds in turns.\n");
Console.WriteLine($"{"",-52} ratio  at most");
var chosen = subjects.Where(subject => args.Length == 0 || args.Contains(subject.Key));
foreach (var result in chosen.SelectMany(subject => subject.Value()))
{
    good &= result.IsGood;
    var verdict = result.IsGood ? "" : "MORE";
    Console.WriteLine($"{result.Name,-52} {result.Value,5:0.##}  {result.AtMost,7:0.##}  {verdict,-4}  {result.Details}");
}
return good ? 0 : 1;
