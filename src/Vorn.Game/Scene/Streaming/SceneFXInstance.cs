using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Core;

/// <summary>Places an effect's object as a scene record describes, and remembers the record.</summary>
public sealed class SceneFXInstance
{
    readonly OCNodeObj ocNode;

    public SceneFXInstance(OCNodeObj ocNode, SceneObject fxGO)
    {
        this.ocNode = ocNode;
        FXGO = fxGO;
        var transform = fxGO.Transform;
        transform.Position = ocNode.boundCenter;
        transform.Rotation = ocNode.rotation;
        transform.LocalScale = ocNode.scale;
    }

    public SceneObject FXGO { get; }

    public bool IsThisOne(OCNodeObj ocNode) => this.ocNode == ocNode;
}
