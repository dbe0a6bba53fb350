namespace Vorn.Engine;

/// <summary>A text on a canvas.</summary>
public class Text : Graphic
{
    protected override void Populate(Geometry into) => throw new NotImplementedException();
}
