using Vorn.Packing;

if (args.Length != 2 || !Directory.Exists(args[0]))
{
    Console.Error.WriteLine("packer SOURCES OUTPUT: makes bundles and plain files of the sources in a folder.");
    return 2;
}
var result = PackRun.Run(args[0], args[1]);
foreach (var problem in result.Problems) Console.Error.WriteLine(problem);
if (result.Problems.Count == 0)
{
    Console.WriteLine($"{result.Packed} packed, {result.Unchanged} unchanged, {result.Removed} removed.");
    return 0;
}
Console.Error.WriteLine($"{result.Problems.Count} problems: nothing was written.");
return 1;
