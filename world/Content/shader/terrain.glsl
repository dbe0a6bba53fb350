// What the ground and the water share: the baked map, which the packer stores in the lightmap, and the mist at the scene's edge.

varying vec2 mapUv;

#ifdef VERTEX

void terrainVertex()
{
    inkVertex();
    mapUv = lightmapUv;
    inkHaze = inkWash(inkHaze, _FogColor.rgb, vertexColor.r);
}

#else

struct GroundMap
{
    float shadow;   // 0 to 1
    float grass;    // 0 to 1
    float shore;    // metres from the water's edge, negative in the water
};

GroundMap readGroundMap()
{
    // The map is smooth, so it needs no mipmaps.
    vec3 texel = textureLod(lightmap, mapUv, 0).rgb;
    return GroundMap(1 - texel.r, texel.g, (texel.b - .5) * 4);
}

#endif
