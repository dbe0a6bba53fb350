using System.Numerics;
using System.Text.RegularExpressions;
using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>A linked GL program. Caches its uniform values to skip redundant updates.</summary>
sealed unsafe partial class GlProgram
{
    readonly GL gl;
    readonly int localToWorld, lit, values, globals;
    readonly Matrix4x4[] globalValues;
    MaterialValues? lastValues;
    int lastVersion, lastGlobalsVersion;
    Matrix4x4 lastMatrix;
    float lastLit = float.NaN;

    GlProgram(GL gl, uint name, Shader shader)
    {
        (this.gl, Name) = (gl, name);
        localToWorld = gl.GetUniformLocation(name, nameof(localToWorld));
        lit = gl.GetUniformLocation(name, nameof(lit));
        values = gl.GetUniformLocation(name, nameof(values));
        globals = gl.GetUniformLocation(name, nameof(globals));
        globalValues = new Matrix4x4[shader.Globals.Count];
    }

    public uint Name { get; }

    /// <summary>Compiles and links a pass. On an error, sets the shader's problem and falls back to magenta.</summary>
    public static GlProgram Build(GL gl, GlState state, ShaderPass pass, int keywords)
    {
        var name = Link(gl, pass, keywords, out var problem);
        if (problem != null)
        {
            pass.Shader.Problem ??= $"Shader '{pass.Shader.Name}', {problem}";
            name = Link(gl, new ShaderPass { Shader = pass.Shader, Fragment = ShaderPass.Magenta }, 0, out _);
        }
        gl.UniformBlockBinding(name, gl.GetUniformBlockIndex(name, "View"), 0);
        state.UseProgram(name);
        var unit = 0;
        foreach (var (property, _, texture) in pass.Shader.Layout)
        {
            if (texture >= 0) gl.Uniform1(gl.GetUniformLocation(name, property), unit++);
        }
        foreach (var (global, kind) in pass.Shader.Globals)
        {
            if (kind == GlobalKind.Texture) gl.Uniform1(gl.GetUniformLocation(name, global), unit++);
        }
        return new GlProgram(gl, name, pass.Shader);
    }

    /// <summary>The program must be bound.</summary>
    public void SetValues(MaterialValues next, ShaderGlobals global)
    {
        if (next != lastValues || next.Version != lastVersion)
        {
            (lastValues, lastVersion) = (next, next.Version);
            var numbers = next.Vectors;
            fixed (Vector4* first = numbers) gl.Uniform4(values, (uint)numbers.Length, (float*)first);
        }
        if (globalValues.Length == 0 || lastGlobalsVersion == global.Version) return;
        lastGlobalsVersion = global.Version;
        var index = 0;
        foreach (var (name, _) in next.Shader.Globals) globalValues[index++] = global.GetMatrix(name);
        fixed (Matrix4x4* first = globalValues) gl.UniformMatrix4(globals, (uint)globalValues.Length, false, (float*)first);
    }

    /// <inheritdoc cref="SetValues"/>
    public void SetModelUniforms(in Matrix4x4 toWorld, bool isLit)
    {
        if (!toWorld.Equals(lastMatrix))
        {
            lastMatrix = toWorld;
            fixed (Matrix4x4* matrix = &toWorld) gl.UniformMatrix4(localToWorld, 1, false, (float*)matrix);
        }
        var light = isLit ? 1 : 0;
        if (light != lastLit) gl.Uniform1(lit, lastLit = light);
    }

    static uint Link(GL gl, ShaderPass pass, int keywords, out string? problem)
    {
        var program = gl.CreateProgram();
        var vertex = Compile(gl, ShaderType.VertexShader, GlslText.Vertex(pass, keywords), out problem);
        var fragment = Compile(gl, ShaderType.FragmentShader, GlslText.Fragment(pass, keywords), out var fragmentProblem);
        problem ??= fragmentProblem;
        gl.AttachShader(program, vertex);
        gl.AttachShader(program, fragment);
        gl.LinkProgram(program);
        gl.DeleteShader(vertex);
        gl.DeleteShader(fragment);
        var linked = gl.GetProgram(program, ProgramPropertyARB.LinkStatus) != 0;
        if (!linked) problem ??= FirstError(gl.GetProgramInfoLog(program));
        if (problem != null) gl.DeleteProgram(program);
        return program;
    }

    static uint Compile(GL gl, ShaderType stage, string text, out string? problem)
    {
        var shader = gl.CreateShader(stage);
        gl.ShaderSource(shader, text);
        gl.CompileShader(shader);
        problem = gl.GetShader(shader, ShaderParameterName.CompileStatus) == 0 ? FirstError(gl.GetShaderInfoLog(shader)) : null;
        return shader;
    }

    /// <summary>
    /// Extracts the first error and its line number from a driver log. Accepts "0:12(5): error: ...", "0(12) : error ..."
    /// and "ERROR: 0:12: ...".
    /// </summary>
    static string FirstError(string log)
    {
        var first = log.Split('\n')
            .FirstOrDefault(static line => line.Contains("error", StringComparison.OrdinalIgnoreCase), log);
        var match = ErrorPattern().Match(first);
        return match.Success ? $"line {match.Groups[1].Value}: {match.Groups[2].Value.Trim()}" : first.Trim();
    }

    [GeneratedRegex(@"\b0[:(](\d+)\)?(?:\(\d+\))?\s*:\s*(?:error\s*:?)?(.*)")]
    private static partial Regex ErrorPattern();
}

/// <summary>A shader's GL programs, built on demand for each combination of pass and keywords.</summary>
sealed class GlShader(GlDevice device) : GlResource(device)
{
    readonly Dictionary<(int Pass, int Keywords), GlProgram> programs = [];

    public GlProgram ProgramOf(ShaderPass pass, int keywords)
    {
        if (programs.TryGetValue((pass.Index, keywords), out var program)) return program;
        program = GlProgram.Build(Gl, Device.State, pass, keywords);
        programs.Add((pass.Index, keywords), program);
        return program;
    }

    protected override void Free()
    {
        foreach (var program in programs.Values)
        {
            Device.State.UseProgram(0);
            Gl.DeleteProgram(program.Name);
        }
    }
}
