// What the ground and the water share: the baked map, which the packer stores in the lightmap, and the mist at the scene's edge.

#pragma global _ShadowProjTex   texture
#pragma global _ShadowProjectM  matrix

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

// The player's real-time shadow, 0 to 1. Behind a keyword, because a software renderer also runs the branch that is not
// taken: the read cost 10 ms of CPU time per full screen either way.
float projectedShadow()
{
#ifdef REALTIME_SHADOW_ON
    vec2 at = (_ShadowProjectM * vec4(worldPosition, 1)).xy;
    return textureLod(_ShadowProjTex, at, 0).r * step(max(abs(at.x - .5), abs(at.y - .5)), .5);
#else
    return 0.;
#endif
}

GroundMap readGroundMap()
{
    // The map is smooth, so it needs no mipmaps.
    vec3 texel = textureLod(lightmap, mapUv, 0).rgb;
    return GroundMap(max(1 - texel.r, projectedShadow()), texel.g, (texel.b - .5) * 4);
}

#endif
