using Vorn.Bench;

// Without arguments it compares; with them it is one of the two that are compared.
if (args is [var side, var task])
{
    using IContestant contestant = side == Contestants.Ours ? new OurWindow() : new MonoGameWindow();
    Contestants.Serve(contestant, task);
    return;
}

Console.WriteLine("Ratios to MonoGame, each from alternating rounds (median; below 1 is faster):");
Report.Quads();
Report.FirstFrame();
Console.WriteLine("On its own:");
Report.Own();
