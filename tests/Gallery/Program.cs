/*
 * Starts the gallery at a chosen sheet, then runs it live or captures frames to a file. It returns
 * 2 for unusable arguments, 1 for a reported start or packing failure and 0 otherwise.
 */
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Gallery;

var sheetArguments = args.TakeWhile(static argument => argument != FrameCapture.Option).ToArray();
var capture = FrameCapture.Parse(args[sheetArguments.Length..]);
var first = sheetArguments is [var name, ..] ? Array.FindIndex(SheetBrowser.Sheets, sheet => sheet.Name == name) : 0;
// Parse returns null both for an absent capture option and for a malformed one; arguments left
// over after the sheet's own mean the latter.
if (first < 0 || (capture == null && sheetArguments.Length < args.Length))
{
    var names = string.Join(" | ", SheetBrowser.Sheets.Select(static sheet => sheet.Name));
    Console.Error.WriteLine($"gallery [{names}] [ARGUMENT ...] [{FrameCapture.Usage}]");
    return 2;
}
try
{
    // Packing comes first because SheetBrowser opens the bundles as soon as it is created.
    Art.Pack();
    var options = new DesktopOptions("Vorn gallery", Art.Folder)
    {
        Size = (SheetBrowser.Width, SheetBrowser.Height),
        FixedDelta = capture == null ? null : FrameCapture.FrameSeconds,
    };
    using var app = new App(Desktop.Open(options));
    app.World.Create("browser").Add<SheetBrowser>().Show(first, [.. sheetArguments.Skip(1)]);
    if (capture == null) app.Run();
    else capture.Run(app);
    return 0;
}
catch (Exception failure) when (failure is StartFailure or InvalidDataException)
{
    Console.Error.WriteLine(failure.Message);
    return 1;
}
