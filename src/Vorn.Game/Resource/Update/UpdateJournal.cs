using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Changes many of the kept files together: all of them or none, whenever the program or the power ends. The changes are
/// noted in one file before the first is made, and as long as that file is there they aren't finished.
/// </summary>
sealed class UpdateJournal
{
    const char Parting = '\t';

    // Of names that lists give, none can have a tab or a line's end in it.
    readonly List<string> steps = [];

    /// <summary>Steps name their files from here: the folder may have another place in the next run.</summary>
    static string Root => $"{App.Current.Files.PersistentPath}/";

    static string Address => $"{Root}update.txt";

    public bool IsEmpty => steps.Count == 0;

    /// <summary>The file must be there to stay.</summary>
    public void Move(string from, string to) => steps.Add($"{from[Root.Length..]}{Parting}{to[Root.Length..]}");

    public void Delete(string address) => steps.Add(address[Root.Length..]);

    /// <exception cref="IOException">The disk refused. It may be tried again.</exception>
    public void Commit()
    {
        if (IsEmpty) return;
        App.Current.Files.Write(Address, Encoding.UTF8.GetBytes(string.Join('\n', steps)), lasting: true);
        Finish();
    }

    /// <summary>Finishes what was committed, in this run or in one before. Taken twice, a step does no harm.</summary>
    public static void Finish()
    {
        var files = App.Current.Files;
        if (files.ReadText(Address) is not { } text) return;
        var steps = text.Split('\n').Select(static line => Array.ConvertAll(line.Split(Parting), static name => Root + name))
            .ToLookup(static step => step.Length);
        foreach (var step in steps[2])
        {
            if (files.Exists(step[0])) files.Move(step[0], step[1]);
        }
        // New places before old ones, or a file might be in neither.
        Sync(steps[2].Select(static step => step[1]));
        Sync(steps[2].Select(static step => step[0]));
        foreach (var step in steps[1]) files.Delete(step[0]);
        Sync(steps[1].Select(static step => step[0]));
        files.Delete(Address);
        files.Sync(Address);
    }

    static void Sync(IEnumerable<string> changed)
    {
        // One file stands for all of its folder.
        foreach (var address in changed.DistinctBy(Path.GetDirectoryName)) App.Current.Files.Sync(address);
    }
}
