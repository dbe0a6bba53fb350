using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vorn.Engine.Platform.Sdl;

sealed unsafe class SdlFileDialogs(SdlWindow window) : IFileDialogs
{
    // Never freed: SDL reads the filter while the dialog is open.
    static readonly SDL_DialogFileFilter* ImageFilter = MakeFilter("PNG, JPEG"u8, "png;jpg;jpeg"u8);

    public Task<string?> PickImage()
    {
        var choice = new TaskCompletionSource<string?>(TaskCreationOptions.RunContinuationsAsynchronously);
        var handle = GCHandle.ToIntPtr(GCHandle.Alloc(choice));
        SDL_ShowOpenFileDialog(&OnFileChosen, handle, window.Handle, ImageFilter, 1, (byte*)null, false);
        return choice.Task;
    }

    /// <summary>Called on any thread. A null list means failure; an empty list means that the user cancelled.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void OnFileChosen(nint handle, byte** files, int filter)
    {
        var gcHandle = GCHandle.FromIntPtr(handle);
        var choice = (TaskCompletionSource<string?>)gcHandle.Target!;
        gcHandle.Free();
        if (files == null) choice.SetException(new IOException($"No file dialog can be shown: {SDL_GetError()}"));
        else choice.SetResult(Marshal.PtrToStringUTF8((nint)files[0]) is { Length: > 0 } path ? path : null);
    }

    static SDL_DialogFileFilter* MakeFilter(ReadOnlySpan<byte> name, ReadOnlySpan<byte> extensions)
    {
        var filter = (SDL_DialogFileFilter*)NativeMemory.Alloc((nuint)sizeof(SDL_DialogFileFilter));
        // UTF-8 literals are stored in the assembly image and never move, so they need no pinning.
        *filter = new SDL_DialogFileFilter
        {
            name = (byte*)Unsafe.AsPointer(ref MemoryMarshal.GetReference(name)),
            pattern = (byte*)Unsafe.AsPointer(ref MemoryMarshal.GetReference(extensions)),
        };
        return filter;
    }
}
