using System.ComponentModel;
using System.Diagnostics;

namespace Vorn.Engine.Platform.Media;

/// <summary>
/// A running ffmpeg or ffprobe. They are separate processes, so a malformed file can't crash the game. Arguments are passed as a
/// list and never through a shell.
/// </summary>
public sealed class Ffmpeg : IDisposable
{
    const string Converter = "ffmpeg", Prober = "ffprobe";

    readonly Process process;
    readonly Task<string> errors;

    Ffmpeg(string program, IEnumerable<string> arguments)
    {
        var start = new ProcessStartInfo(Find(program) ?? program, ["-loglevel", "error", .. arguments])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            CreateNoWindow = true,
        };
        try
        {
            process = Process.Start(start)!;
        }
        catch (Win32Exception e)
        {
            throw new IOException($"{program} can't be started: {e.Message}", e);
        }
        errors = process.StandardError.ReadToEndAsync();
    }

    public static bool IsInstalled => Find(Converter) != null && Find(Prober) != null;

    public Stream Input => process.StandardInput.BaseStream;

    public Stream Output => process.StandardOutput.BaseStream;

    /// <exception cref="IOException">The program is missing.</exception>
    public static Ffmpeg Convert(IEnumerable<string> arguments) => new(Converter, arguments);

    /// <inheritdoc cref="Convert"/>
    public static Ffmpeg Probe(IEnumerable<string> arguments) => new(Prober, arguments);

    /// <summary>Closes the input, returns the rest of the output and waits for the exit.</summary>
    /// <exception cref="InvalidDataException">The program failed; the message is its last error line.</exception>
    public byte[] Finish()
    {
        using var output = new MemoryStream();
        Input.Close();
        Output.CopyTo(output);
        process.WaitForExit();
        if (process.ExitCode == 0) return output.ToArray();
        var lines = errors.Result.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        throw new InvalidDataException(lines is [.., var last] ? last : $"exit code {process.ExitCode}");
    }

    /// <summary>Kills the process if it is still running.</summary>
    public void Dispose()
    {
        process.Kill();
        process.Dispose();
    }

    /// <summary>Searches PATH only; the runtime's own search would start in the working directory.</summary>
    static string? Find(string program) => (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator)
        .Where(Path.IsPathFullyQualified)
        .Select(folder => Path.Combine(folder, OperatingSystem.IsWindows() ? $"{program}.exe" : program))
        .FirstOrDefault(File.Exists);
}
