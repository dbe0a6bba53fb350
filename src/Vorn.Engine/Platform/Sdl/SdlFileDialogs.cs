using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vorn.Engine.Platform.Sdl;

sealed unsafe class SdlFileDialogs(SdlWindow window) : IFileDialogs
{
    // SDL reads the filter while the dialog is open, so it stays where it is for good.
    static readonly SDL_DialogFileFilter* Pictures = MakeFilter("PNG, JPEG"u8, "png;jpg;jpeg"u8);

    public Task<string?> PickPicture()
    {
        var choice = new TaskCompletionSource<string?>(TaskCreationOptions.RunContinuationsAsynchronously);
        var handle = GCHandle.ToIntPtr(GCHandle.Alloc(choice));
        SDL_ShowOpenFileDialog(&Chosen, handle, window.Handle, Pictures, 1, (byte*)null, false);
        return choice.Task;
    }

    /// <summary>Any thread. No list stands for a failure, an empty one for a person who chose nothing.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Chosen(nint handle, byte** files, int filter)
    {
        var waiting = GCHandle.FromIntPtr(handle);
        var choice = (TaskCompletionSource<string?>)waiting.Target!;
        waiting.Free();
        if (files == null) choice.SetException(new IOException($"No file dialog can be shown: {SDL_GetError()}"));
        else choice.SetResult(Marshal.PtrToStringUTF8((nint)files[0]) is { Length: > 0 } path ? path : null);
    }

    static SDL_DialogFileFilter* MakeFilter(ReadOnlySpan<byte> name, ReadOnlySpan<byte> endings)
    {
        var filter = (SDL_DialogFileFilter*)NativeMemory.Alloc((nuint)sizeof(SDL_DialogFileFilter));
        // Literals lie in the program's own image and never move.
        *filter = new SDL_DialogFileFilter
        {
            name = (byte*)Unsafe.AsPointer(ref MemoryMarshal.GetReference(name)),
            pattern = (byte*)Unsafe.AsPointer(ref MemoryMarshal.GetReference(endings)),
        };
        return filter;
    }
}
