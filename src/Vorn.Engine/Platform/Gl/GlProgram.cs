/*
 * Turns a shader pass into a linked GL program and feeds it uniforms. Build links the pass, or a
 * fallback if that fails, then assigns uniform blocks and texture units while the program is
 * bound, and only then runs the constructor, which looks up the uniforms. During drawing, the Set
 * methods write to the program that is bound at the time. SetValues and SetModelUniforms compare
 * with what this program last received, which works because OpenGL keeps uniform values per
 * program.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>A linked GL program. Caches its uniform values to skip redundant updates.</summary>
sealed unsafe partial class GlProgram
{
    // Between the units of the shader's own textures and the one that is reserved for editing.
    public const int LightmapUnit = 13, LightmapDirectionUnit = 14;

    readonly GL gl;
    /// <summary>
    /// The constructor looks these up by their field names, so each must equal the name of the
    /// uniform in the GLSL text. A uniform that the program lacks has location -1, and OpenGL
    /// ignores writes to that.
    /// </summary>
    readonly int localToWorld, lit, values, globals, lightmapPlacing;
    readonly Matrix4x4[] globalValues;
    MaterialValues? lastValues;
    ShaderGlobals? lastGlobals;
    int lastVersion, lastGlobalsVersion;
    /// <summary>
    /// Starts as all zeros, like the uniform itself after linking, so skipping a first matrix of
    /// zeros is correct.
    /// </summary>
    Matrix4x4 lastMatrix;
    /// <summary>
    /// NaN differs from every number, so the first call always sets the uniform.
    /// </summary>
    float lastLit = float.NaN;

    GlProgram(GL gl, uint name, Shader shader)
    {
        this.gl = gl;
        Name = name;
        localToWorld = gl.GetUniformLocation(name, nameof(localToWorld));
        lit = gl.GetUniformLocation(name, nameof(lit));
        values = gl.GetUniformLocation(name, nameof(values));
        globals = gl.GetUniformLocation(name, nameof(globals));
        lightmapPlacing = gl.GetUniformLocation(name, nameof(lightmapPlacing));
        // The operator | evaluates both sides, so the second sampler gets its unit even when the
        // first is in use; || would skip it.
        UsesLightmap = BindSampler(gl, name, "lightmap", LightmapUnit)
            | BindSampler(gl, name, "lightmapDirection", LightmapDirectionUnit);
        // Has a slot for each global, textures included, which SetValues fills in the same order.
        globalValues = new Matrix4x4[shader.Globals.Count];
    }

    public uint Name { get; }

    public bool UsesLightmap { get; }

    /// <summary>Compiles and links a pass. On an error, sets the shader's problem and falls back to magenta.</summary>
    public static GlProgram Build(GL gl, GlState state, ShaderPass pass, ProgramOptions options)
    {
        // On a problem, Link has already deleted the program, and the name must be replaced before
        // use. The shader keeps the first problem that was reported for it.
        var name = Link(gl, pass, options, out var problem);
        if (problem != null)
        {
            pass.Shader.Problem ??= $"Shader '{pass.Shader.Name}', {problem}";
            // A shader that fails to parse draws magenta, and has none of the includes that may hold the error.
            name = Link(gl, Shader.Parse("", "").PassesFor(0)[0], options, out _);
        }
        gl.UniformBlockBinding(name, gl.GetUniformBlockIndex(name, "View"), 0);
        // OpenGL returns the largest uint for a block that the program does not have.
        if (gl.GetUniformBlockIndex(name, "Bones") is var bones and not uint.MaxValue)
        {
            gl.UniformBlockBinding(name, bones, GlBoneStream.Binding);
        }
        // Sampler uniforms are written to the bound program, here and in the constructor.
        state.UseProgram(name);
        var unit = 0;
        foreach (var (property, _, texture) in pass.Shader.Layout)
        {
            // The unit advances even if the program does not use the sampler, so the numbering
            // depends on the shader alone and is the same for all its passes and options. Two
            // textures and one global texture get units 0, 1 and 2.
            if (texture >= 0) BindSampler(gl, name, property, unit++);
        }
        foreach (var (global, kind) in pass.Shader.Globals)
        {
            if (kind == GlobalKind.Texture) BindSampler(gl, name, global, unit++);
        }
        return new GlProgram(gl, name, pass.Shader);
    }

    /// <summary>The program must be bound.</summary>
    public void SetValues(MaterialValues next, ShaderGlobals global)
    {
        if (next != lastValues || next.Version != lastVersion)
        {
            lastValues = next;
            lastVersion = next.Version;
            var numbers = next.Vectors;
            fixed (Vector4* first = numbers) gl.Uniform4(values, (uint)numbers.Length, (float*)first);
        }
        // The values must belong to the shader that the program was built for, since its number of
        // globals sets the length of the array.
        if (globalValues.Length == 0 || (lastGlobals == global && lastGlobalsVersion == global.Version)) return;
        lastGlobals = global;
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
            // Without transposing, the rows of the .NET matrix become GLSL columns, which turns
            // its row-vector convention into matrix * vector.
            fixed (Matrix4x4* matrix = &toWorld) gl.UniformMatrix4(localToWorld, 1, false, (float*)matrix);
        }
        var light = isLit ? 1 : 0;
        // The assignment yields a float, so this picks the float overload of Uniform1.
        if (light != lastLit) gl.Uniform1(lit, lastLit = light);
    }

    /// <inheritdoc cref="SetValues"/>
    public void SetLightmapScaleOffset(Vector4 value) => gl.Uniform4(lightmapPlacing, value);

    /// <summary>Returns false if the program does not use the sampler.</summary>
    static bool BindSampler(GL gl, uint program, string sampler, int unit)
    {
        // An unused sampler has location -1, which makes the next call a no-op.
        var location = gl.GetUniformLocation(program, sampler);
        gl.Uniform1(location, unit);
        return location >= 0;
    }

    static uint Link(GL gl, ShaderPass pass, ProgramOptions options, out string? problem)
    {
        var program = gl.CreateProgram();
        var vertex = Compile(gl, ShaderType.VertexShader, GlslText.Vertex(pass, options), out var log);
        var fragment = Compile(gl, ShaderType.FragmentShader, GlslText.Fragment(pass, options), out var fragmentLog);
        // Reports the earliest failure: vertex stage, then fragment stage, then linking.
        log ??= fragmentLog;
        gl.AttachShader(program, vertex);
        gl.AttachShader(program, fragment);
        gl.LinkProgram(program);
        // An attached shader is only flagged here, and goes away together with the program.
        gl.DeleteShader(vertex);
        gl.DeleteShader(fragment);
        var linked = gl.GetProgram(program, ProgramPropertyARB.LinkStatus) != 0;
        if (!linked) log ??= gl.GetProgramInfoLog(program);
        problem = log == null ? null : FirstError(log, pass.Shader);
        if (problem != null) gl.DeleteProgram(program);
        return program;
    }

    static uint Compile(GL gl, ShaderType stage, string text, out string? errorLog)
    {
        var shader = gl.CreateShader(stage);
        gl.ShaderSource(shader, text);
        gl.CompileShader(shader);
        // Stays null on success, so mere warnings do not count as a problem.
        errorLog = gl.GetShader(shader, ShaderParameterName.CompileStatus) == 0 ? gl.GetShaderInfoLog(shader) : null;
        return shader;
    }

    /// <summary>
    /// Extracts the first error and its line number from a driver log. Accepts "0:12(5): error: ...", "0(12) : error ..."
    /// and "ERROR: 0:12: ...".
    /// </summary>
    static string FirstError(string log, Shader shader)
    {
        // Without a line that mentions an error, the whole log is searched and reported.
        var first = log.Split('\n')
            .FirstOrDefault(static line => line.Contains("error", StringComparison.OrdinalIgnoreCase), log);
        var match = ErrorPattern().Match(first);
        if (!match.Success) return first.Trim();
        // The driver numbers the source strings: 0 is the shader's own text, which gives index -1
        // and thus no include, and 1 is the first include.
        var include = shader.Includes.ElementAtOrDefault(match.Groups[1].Value[0] - '1').Name;
        return $"line {match.Groups[2].Value}{(include == null ? "" : $" of '{include}'")}: {match.Groups[3].Value.Trim()}";
    }

    /// <summary>
    /// The groups are the one-digit source number, the line and the message. "0:12(5): error: x"
    /// gives 0, 12 and " x", after skipping the column.
    /// </summary>
    [GeneratedRegex(@"\b(\d)[:(](\d+)\)?(?:\(\d+\))?\s*:\s*(?:error\s*:?)?(.*)")]
    private static partial Regex ErrorPattern();
}
