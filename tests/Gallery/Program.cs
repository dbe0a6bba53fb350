using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Gallery;

var first = args.Length == 0 ? 0 : Array.FindIndex(SheetBrowser.Sheets, sheet => sheet.Name == args[0]);
if (first < 0)
{
    Console.Error.WriteLine($"gallery [{string.Join(" | ", SheetBrowser.Sheets.Select(static sheet => sheet.Name))}]");
    return 2;
}
try
{
    Art.Pack();
    using var app = new App(Desktop.Open(new DesktopOptions("Vorn gallery", Art.Folder) { Size =
        (SheetBrowser.Width, SheetBrowser.Height) }));
    app.World.Create("hall").Add<SheetBrowser>().Show(first);
    app.Run();
    return 0;
}
catch (StartFailure failure)
{
    Console.Error.WriteLine(failure.Message);
    return 1;
}
