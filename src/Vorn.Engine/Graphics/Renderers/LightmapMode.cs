/*
 * Tells baked lighting without directions from lighting that combines them.
 */
namespace Vorn.Engine;

public enum LightmapMode
{
    NonDirectional,
    CombinedDirectional,
}
