using System.Globalization;
using Vorn.Bench;

// Usage: dotnet run -c Release --project bench [subject ...]
// To add a subject, write a method that returns its results and list it here. Limits are there to catch regressions. They leave
// room for other machines and slow days, on which ratios to other libraries rise by a quarter, and absolute times double.
Subject[] subjects =
[
    new("messages", SubjectKind.Race, Messages.Run),
    new("scripts", SubjectKind.Race, Scripts.Run),
    new("navigation", SubjectKind.Race, PathQueries.Run),
    new("drawing", SubjectKind.Race, Drawing.Run) { NeedsDisplay = true },
    new("figures", SubjectKind.Race, Drawing.RunFigures) { NeedsDisplay = true },
    new("particles", SubjectKind.FrameTime, Particles.Run),
    new("registry", SubjectKind.Race, ActorRegistry.Run),
    new("lists", SubjectKind.Race, ListScrolling.Run),
    new("tables", SubjectKind.FrameTime, TableLoading.Run),
    new("loading", SubjectKind.FrameTime, BundleLoading.Run) { NeedsDisplay = true },
    new("actors", SubjectKind.FrameTime, MovingActors.Run),
    new("fight", SubjectKind.FrameTime, Valley.RunHeadlessFight),
    new("valley", SubjectKind.FrameTime, Valley.Run) { NeedsDisplay = true },
    new("map-change", SubjectKind.FrameTime, Valley.RunMapChanges) { NeedsDisplay = true },
    new("remote-players", SubjectKind.FrameTime, RemotePlayers.Run),
    new("endurance", SubjectKind.FrameTime, Endurance.Run),
    new("broken-messages", SubjectKind.FrameTime, Endurance.RunBrokenMessages),
];

CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
switch (args)
{
    case [Subject.ChildFlag, var name]:
        return subjects.Single(subject => subject.Name == name).RunAndPrint() ? 0 : 1;
    case [RendererProcess.ChildFlag, var renderer]:
        RendererProcess.Serve(renderer);
        return 0;
}

var names = subjects.Select(subject => subject.Name).ToArray();
if (args.Except(names).FirstOrDefault() is { } unknown)
{
    Console.Error.WriteLine($"Unknown subject \"{unknown}\". Available: {string.Join(", ", names)}");
    return 2;
}

Console.WriteLine("A value without a unit is our time divided by the other library's: the median of alternating rounds.\n");
Console.WriteLine(Result.Header);
var passed = true;
foreach (var subject in subjects.Where(subject => args.Length == 0 || args.Contains(subject.Name)))
{
    Console.WriteLine($"[{subject.Name}]");
    passed &= subject.RunInChildProcess();
}
return passed ? 0 : 1;
