/*
 * Runs the packer from the command line, either packing one folder or publishing a world. Both
 * local functions return a success line and a list of problems, and the list decides which is
 * printed. The exit code is 0 on success, 1 after problems or a file error, and 2 for wrong
 * arguments.
 */
using Vorn.Packing;

const string Usage = """
    packer SOURCES OUTPUT         packs the sources in a folder into bundles and plain files
    packer publish SOURCES WORLD  makes a package to install, and a version for the content server if anything has changed
    """;

var isPublishing = args is ["publish", _, _];
// Drops the word "publish", so both modes leave the source folder first and the target second.
var paths = isPublishing ? args[1..] : args;
if (paths.Length != 2 || !Directory.Exists(paths[0]))
{
    Console.Error.WriteLine(Usage);
    return 2;
}
try
{
    var (done, problems) = isPublishing ? Publish() : Pack();
    foreach (var problem in problems) Console.Error.WriteLine(problem);
    // The success line is built even when there are problems, but printed only without them.
    if (problems.Count == 0)
    {
        Console.WriteLine(done);
        return 0;
    }
    Console.Error.WriteLine($"{problems.Count} problems: nothing was written.");
}
catch (Exception e) when (e is IOException or UnauthorizedAccessException)
{
    // A full disk, for example.
    Console.Error.WriteLine($"The packer stopped: {e.Message}");
}
return 1;

(string Done, IReadOnlyList<Problem> Problems) Pack()
{
    var result = PackRun.Run(paths[0], paths[1]);
    return ($"{result.Packed} packed, {result.Unchanged} unchanged, {result.Removed} removed.", result.Problems);
}

(string Done, IReadOnlyList<Problem> Problems) Publish()
{
    var result = PublishRun.Run(paths[0], paths[1], TimeProvider.System);
    return ($"Version {result.Version}{(result.IsNew ? " is new." : ", as before.")}", result.Problems);
}
