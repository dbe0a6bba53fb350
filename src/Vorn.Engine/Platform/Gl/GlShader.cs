/*
 * Builds a shader's programs on first use and keeps them until the shader is freed. A fallback for
 * a broken pass is kept too, so the pass is not compiled again at each draw.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>A shader's GL programs, built on demand for each combination of pass and options.</summary>
sealed class GlShader(GlDevice device) : GlResource(device)
{
    readonly Dictionary<(int Pass, ProgramOptions Options), GlProgram> programs = [];

    public GlProgram ProgramOf(ShaderPass pass, ProgramOptions options)
    {
        if (programs.TryGetValue((pass.Index, options), out var program)) return program;
        program = GlProgram.Build(Gl, Device.State, pass, options);
        programs.Add((pass.Index, options), program);
        return program;
    }

    protected override void Free()
    {
        foreach (var program in programs.Values)
        {
            // OpenGL defers deleting a program in use, and a stale cached name could hide a later
            // bind.
            Device.State.UseProgram(0);
            Gl.DeleteProgram(program.Name);
        }
    }
}
