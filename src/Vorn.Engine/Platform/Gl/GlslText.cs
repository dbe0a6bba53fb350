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
            vec4 viewPlace, viewLight, viewLightColor, viewAmbient, targetSize;
        };
        uniform float lit;
        #define cameraPosition viewPlace.xyz
        #define time viewPlace.w
        #define lightDirection viewLight.xyz
        #define lightColor (viewLightColor.rgb * lit)
        #define ambientColor viewAmbient.rgb
        varying vec3 worldPosition, worldNormal;
        varying vec2 uv;
        varying vec4 tint;

        """;

    const string VertexHeader = """
        layout(location = 0) in vec3 vertexPosition;
        layout(location = 1) in vec3 vertexNormal;
        layout(location = 2) in vec2 vertexUv;
        layout(location = 3) in vec2 vertexUv2;
        layout(location = 4) in vec4 vertexColor;
        uniform mat4 localToWorld;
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

    public static string Vertex(ShaderPass pass, int keywords)
    {
        var text = Start(pass.Shader, keywords, "out").Append(VertexHeader);
        Append(text, pass.Shared);
        if (pass.Vertex.Text == null) text.AppendLine("void main() { standardVertex(); }");
        else Append(text, pass.Vertex);
        return text.ToString();
    }

    public static string Fragment(ShaderPass pass, int keywords)
    {
        var text = Start(pass.Shader, keywords, "in").AppendLine("out vec4 result;");
        Append(text, pass.Shared);
        Append(text, pass.Fragment);
        return text.ToString();
    }

    static StringBuilder Start(Shader shader, int keywords, string varying)
    {
        var text = new StringBuilder(Header);
        text.Insert(Header.IndexOf('\n') + 1, $"#define varying {varying}\n");
        for (var i = 0; i < shader.Keywords.Count; i++)
        {
            if ((keywords & (1 << i)) != 0) text.AppendLine($"#define {shader.Keywords[i]}");
        }
        AppendProperties(text, shader);
        AppendGlobals(text, shader);
        var placing = shader.MainTexture >= 0 ? Material.MainTextureName + "Placing" : "vec4(1, 1, 0, 0)";
        return text.AppendLine($"#define mainPlacing {placing}");
    }

    static void AppendProperties(StringBuilder text, Shader shader)
    {
        text.AppendLine($"uniform vec4 values[{Math.Max(1, shader.Layout.Length)}];");
        for (var i = 0; i < shader.Layout.Length; i++)
        {
            var (name, value) = (shader.Layout[i].Name, $"values[{i}]");
            text.AppendLine(shader.Layout[i].Property.Kind switch
            {
                ShaderPropertyKind.Texture => $"uniform sampler2D {name};\n#define {name}Placing {value}",
                ShaderPropertyKind.Float => $"#define {name} {value}.x",
                _ => $"#define {name} {value}",
            });
        }
    }

    /// <summary>Every global occupies one mat4, whatever its kind.</summary>
    static void AppendGlobals(StringBuilder text, Shader shader)
    {
        text.AppendLine($"uniform mat4 globals[{Math.Max(1, shader.Globals.Count)}];");
        var index = 0;
        foreach (var (name, kind) in shader.Globals)
        {
            var value = $"globals[{index++}]";
            text.AppendLine(kind switch
            {
                GlobalKind.Texture => $"uniform sampler2D {name};",
                GlobalKind.Matrix => $"#define {name} {value}",
                GlobalKind.Float => $"#define {name} {value}[0].x",
                _ => $"#define {name} {value}[0]",
            });
        }
    }

    static void Append(StringBuilder text, ShaderCode code)
    {
        if (code.Text != null) text.AppendLine($"#line {code.Line}").AppendLine(code.Text);
    }
}
