using System.Text;

namespace Vorn.Engine.Platform.Gl;

/// <summary>Assembles a stage's GLSL source from the common header, the shader's properties and its code.</summary>
static class GlslText
{
    const string Header = """
        #version 330 core
        layout(std140) uniform View
        {
            mat4 worldToClip, worldToCamera;
            vec4 viewVectors[5];
        };
        uniform float lit;
        uniform sampler2D lightmap, lightmapDirection;
        #define cameraPosition viewPlace.xyz
        #define time viewPlace.w
        #define lightDirection viewLight.xyz
        #define hasLight (viewLight.w > 0)
        #define lightColor (viewLightColor.rgb * lit)
        #define ambientColor viewAmbient.rgb
        varying vec3 worldPosition, worldNormal;
        varying vec2 uv;
        centroid varying vec4 tint;

        """;

    const string VertexHeader = """
        layout(location = 0) in vec3 restPosition;
        layout(location = 1) in vec3 restNormal;
        layout(location = 2) in vec2 vertexUv;
        layout(location = 3) in vec2 vertexUv2;
        layout(location = 4) in vec4 vertexColor;
        uniform mat4 localToWorld;
        uniform vec4 lightmapPlacing;
        #define lightmapUv (vertexUv2 * lightmapPlacing.xy + lightmapPlacing.zw)
        vec3 vertexPosition, vertexNormal;
        void standardVertex()
        {
            vec4 place = localToWorld * vec4(vertexPosition, 1);
            worldPosition = place.xyz;
            worldNormal = mat3(localToWorld) * vertexNormal;
            uv = vertexUv * mainPlacing.xy + mainPlacing.zw;
            tint = vertexColor;
            gl_Position = worldToClip * place;
        }

        """;

    // The shader's own main is renamed, and runs once one of these two has set the position and normal.
    const string RigidMain = """
        #undef main
        void main()
        {
            vertexPosition = restPosition;
            vertexNormal = restNormal;
            shaderMain();
            copyUniforms();
        }
        """;

    static readonly string SkinnedMain = $$"""
        #undef main
        layout(location = 5) in vec4 vertexBones;
        layout(location = 6) in vec4 vertexWeights;
        layout(std140) uniform Bones { mat3x4 bones[{{Skeleton.MaxBones}}]; };
        void main()
        {
            mat3x4 skin = bones[int(vertexBones.x)] * vertexWeights.x;
            for (int i = 1; i < INFLUENCES; i++) skin += bones[int(vertexBones[i])] * vertexWeights[i];
            vertexPosition = vec4(restPosition, 1) * skin;
            vertexNormal = vec4(restNormal, 0) * skin;
            shaderMain();
            copyUniforms();
        }
        """;

    // The names by which shaders read the block's vectors.
    static readonly string[] viewNames = ["viewPlace", "viewLight", "viewLightColor", "viewAmbient", "targetSize"];

    public static string Vertex(ShaderPass pass, ProgramOptions options)
    {
        var defines = $"#define VERTEX\n#define varying out\n#define INFLUENCES {options.Influences}\n#define main shaderMain\n";
        var uniforms = new UniformAccess(options.CopiesUniforms, isFragment: false);
        var text = Start(pass.Shader, options.Keywords, defines, uniforms).Append(VertexHeader);
        AppendCode(text, pass, pass.Vertex.Text == null ? new ShaderCode("void main() { standardVertex(); }", 1) : pass.Vertex);
        text.AppendLine($"void copyUniforms() {{ {uniforms.Statements} }}");
        return text.Append(options.Influences > 0 ? SkinnedMain : RigidMain).ToString();
    }

    public static string Fragment(ShaderPass pass, ProgramOptions options)
    {
        var uniforms = new UniformAccess(options.CopiesUniforms, isFragment: true);
        var text = Start(pass.Shader, options.Keywords, "#define FRAGMENT\n#define varying in\n", uniforms);
        AppendCode(text.AppendLine("out vec4 result;"), pass, pass.Fragment);
        return text.ToString();
    }

    static StringBuilder Start(Shader shader, int keywords, string defines, UniformAccess uniforms)
    {
        var text = new StringBuilder(Header);
        text.Insert(Header.IndexOf('\n') + 1, defines);
        for (var i = 0; i < shader.Keywords.Count; i++)
        {
            if ((keywords & (1 << i)) != 0) text.AppendLine($"#define {shader.Keywords[i]}");
        }
        for (var i = 0; i < viewNames.Length; i++) text.AppendLine(uniforms.Define(viewNames[i], $"viewVectors[{i}]"));
        AppendProperties(text, shader, uniforms);
        AppendGlobals(text, shader, uniforms);
        var placing = shader.MainTexture >= 0 ? Material.MainTextureName + "Placing" : "vec4(1, 1, 0, 0)";
        return text.AppendLine($"#define mainPlacing {placing}");
    }

    static void AppendProperties(StringBuilder text, Shader shader, UniformAccess uniforms)
    {
        text.AppendLine($"uniform vec4 values[{Math.Max(1, shader.Layout.Length)}];");
        for (var i = 0; i < shader.Layout.Length; i++)
        {
            var (name, value) = (shader.Layout[i].Name, $"values[{i}]");
            text.AppendLine(shader.Layout[i].Property.Kind switch
            {
                ShaderPropertyKind.Texture => $"uniform sampler2D {name};\n{uniforms.Define($"{name}Placing", value)}",
                ShaderPropertyKind.Float => uniforms.Define(name, value, ".x"),
                _ => uniforms.Define(name, value),
            });
        }
    }

    /// <summary>Every global occupies one mat4, whatever its kind.</summary>
    static void AppendGlobals(StringBuilder text, Shader shader, UniformAccess uniforms)
    {
        text.AppendLine($"uniform mat4 globals[{Math.Max(1, shader.Globals.Count)}];");
        var index = 0;
        foreach (var (name, kind) in shader.Globals)
        {
            var value = $"globals[{index++}]";
            text.AppendLine(kind switch
            {
                GlobalKind.Texture => $"uniform sampler2D {name};",
                GlobalKind.Matrix => uniforms.Define(name, value, type: "mat4"),
                GlobalKind.Float => uniforms.Define(name, $"{value}[0]", ".x"),
                _ => uniforms.Define(name, $"{value}[0]"),
            });
        }
    }

    /// <summary>Drivers report errors by source number and line: 0 is the shader file, and its includes count from 1.</summary>
    static void AppendCode(StringBuilder text, ShaderPass pass, ShaderCode stage)
    {
        var includes = pass.Shader.Includes;
        for (var i = 0; i < includes.Count; i++) text.AppendLine($"#line 1 {i + 1}").AppendLine(includes[i].Text);
        foreach (var code in (ReadOnlySpan<ShaderCode>)[pass.Shared, stage])
        {
            if (code.Text != null) text.AppendLine($"#line {code.Line} 0").AppendLine(code.Text);
        }
    }
}

/// <summary>What distinguishes the programs of one pass.</summary>
/// <param name="Keywords">One bit per shader keyword.</param>
/// <param name="Influences">The number of bones per vertex; 0 for a mesh that is not skinned.</param>
readonly record struct ProgramOptions(int Keywords, int Influences, bool IsSoftware)
{
    /// <summary>Figures have so many small triangles that the copies would cost more than they save.</summary>
    public bool CopiesUniforms => IsSoftware && Influences == 0;
}

/// <summary>
/// Defines how a stage reads the uniforms. In a fragment stage, Mesa's software renderer loads a uniform for each pixel, which
/// takes some 30 instructions per number. So the vertex stage copies them into flat varyings there, which took 10% off the
/// frames of the valley. The linker removes the copies that the fragment stage doesn't use.
/// </summary>
sealed class UniformAccess(bool copies, bool isFragment)
{
    int count;

    /// <summary>The statements of the vertex stage that fill the varyings.</summary>
    public string Statements { get; private set; } = "";

    /// <summary>Defines the name by which the shader's code reads a uniform.</summary>
    /// <param name="value">The uniform, or an element of one.</param>
    public string Define(string name, string value, string component = "", string type = "vec4")
    {
        if (!copies) return $"#define {name} {value}{component}";
        var copy = $"uniformCopy{count++}";
        Statements += $"{copy} = {value}; ";
        var read = isFragment ? copy : value;
        return $"flat varying {type} {copy};\n#define {name} {read}{component}";
    }
}
