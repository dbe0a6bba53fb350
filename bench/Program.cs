using Vorn.Bench;

// Each subject makes its races only when it is wanted.
var subjects = new Dictionary<string, Func<IEnumerable<Race>>>
{
    ["messages"] = Messages.Races,
};

if (args.FirstOrDefault(name => !subjects.ContainsKey(name)) is { } unknown)
{
    Console.Error.WriteLine($"There is no subject \"{unknown}\", only: {string.Join(", ", subjects.Keys)}");
    return 2;
}

bool good = true;
Console.WriteLine($"{"",-36} ratio  at most        ours      theirs   our garbage  their garbage");
var chosen = subjects.Where(subject => args.Length == 0 || args.Contains(subject.Key));
foreach (var race in chosen.SelectMany(subject => subject.Value()))
{
    var result = race.Run();
    good &= result.Ratio <= race.AtMost;
    Console.WriteLine($"{race.Name,-36} {result.Ratio,5:0.00}  {race.AtMost,7:0.00}  {result.OurTime,7:0.00} ms  "
        + $"{result.TheirTime,7:0.00} ms  {result.OurGarbage,10:N0} B   {result.TheirGarbage,10:N0} B");
}
return good ? 0 : 1;
