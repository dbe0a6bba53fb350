// What the shaders of the ink look share: colours, the band step, fog, paper grain and the outline hull.
// A shader pulls it in with "include shader/ink". Its surface pass calls inkVertex() and returns inkFinish(colour).

#pragma global _FogColor         value
#pragma global _FogStart         float
#pragma global _FogDamping       float
#pragma global _FogEnd           float
#pragma global _FollowColor      value
#pragma global _FollowEnd        float
#pragma global _FollowDamping    float
#pragma global _CharacterPos     value
#pragma global _WindowRadius     float
#pragma global _LightCorrection  value
#pragma global _LightningRate    float

const vec3 PAPER = vec3(.957, .925, .859), WORN = vec3(.886, .827, .706), INK = vec3(.149, .192, .227);
const vec3 JADE = vec3(.29, .51, .443), LIGHT_JADE = vec3(.659, .796, .718);
const vec3 PORCELAIN = vec3(.325, .494, .62), LIGHT_PORCELAIN = vec3(.729, .824, .863);

// A colour in shadow is multiplied by this.
const vec3 SHADE = vec3(.72, .77, .86);

// The washes that lie over a surface (follow light, fog, lightning) as one premultiplied colour.
varying vec4 inkHaze;

// Rises from 0 to 1 across `width`, centred on `edge`; a negative width falls.
float band(float edge, float width, float x)
{
    return clamp((x - edge) / width + .5, 0, 1);
}

// The unit vector towards the light; the viewer's upper left while the scene has no light.
vec3 inkLight()
{
    return hasLight ? -lightDirection : normalize(vec3(-.55, .75, -.42));
}

// 0 to 1. Halved high up, so that peaks stand in mist. Unset globals give no fog.
float inkFog(vec3 position)
{
    float range = distance(position, cameraPosition);
    float fog = 1 - exp(-_FogDamping * max(0, range - _FogStart));
    return fog * mix(1, .5, smoothstep(0, 1, position.y / (2 + range * .22)));
}

vec4 inkWash(vec4 below, vec3 color, float amount)
{
    return mix(below, vec4(color, 1), amount);
}

// The follow light is a thin wash around the player, as strong as its colour's alpha, that ends at _FollowEnd metres.
// A surface may take only a fraction of the haze, but at _FogEnd it is pure fog, since objects stream in beyond there.
vec4 inkHazeAt(vec3 position, float fraction)
{
    float nearness = max(0, 1 - distance(position, _CharacterPos.xyz) / max(_FollowEnd, 1e-4));
    float follow = nearness * mix(1, nearness, clamp(_FollowDamping, 0, 1));
    vec4 haze = inkWash(vec4(0), _FollowColor.rgb, .2 * _FollowColor.a * follow);
    haze = inkWash(haze, _FogColor.rgb, inkFog(position));
    haze = inkWash(haze, vec3(.96, .98, 1), .55 * clamp(_LightningRate, 0, 1)) * fraction;
    float end = _FogEnd > 0 ? smoothstep(.72 * _FogEnd, _FogEnd, distance(position, cameraPosition)) : 0;
    return inkWash(haze, _FogColor.rgb, end);
}

// A point as seen along the line from the player's chest to the camera: metres beside the line (x) and towards the camera (y).
vec2 inkSight(vec3 position)
{
    vec3 chest = _CharacterPos.xyz + vec3(0, 1, 0);
    vec3 toCamera = normalize(cameraPosition - chest);
    float ahead = dot(position - chest, toCamera);
    return vec2(distance(position, chest + toCamera * ahead), ahead);
}

// Applies the scene's colour correction and the haze to a premultiplied colour. Blended surfaces get no grain of their own.
vec4 inkFogged(vec4 color)
{
    return vec4(color.rgb * (1 + _LightCorrection.rgb) * (1 - inkHaze.a) + inkHaze.rgb * color.a, color.a);
}

vec3 inkFogged(vec3 color)
{
    return inkFogged(vec4(color, 1)).rgb;
}

#ifdef VERTEX

// A shader that moves vertices changes vertexPosition before this call.
void inkVertex()
{
    standardVertex();
    inkHaze = inkHazeAt(worldPosition, 1);
}

// The whole vertex stage of an outline pass with "cull front", whose fragment stage returns tint.
// Pushes the vertex outwards on screen by `weight` times 1.6 to 2.6 pixels, most on the side away from the light.
void inkHull(float weight, vec3 surfaceColor)
{
    inkVertex();
    vec4 along = worldToClip * vec4(worldNormal, 0);
    vec2 outwards = normalize((along.xy * gl_Position.w - gl_Position.xy * along.w) * targetSize.xy + 1e-7);
    float pixels = weight * clamp(15 / gl_Position.w, 1.6, 2.6) * (1 + .35 * dot(outwards, vec2(.6, -.8)));
    gl_Position.xy += outwards * pixels * 2 * targetSize.zw * gl_Position.w;
    // Keeps the hull of thin cloth behind the cloth itself.
    gl_Position.z += .0006;
    tint = vec4(inkFogged(mix(INK, surfaceColor * .45, .25)), 1);
}

// Takes the weight from the vertex colour's alpha, where 1 stands for 2.5.
void inkHull()
{
    inkHull(vertexColor.a * 2.5, vertexColor.rgb);
}

#else

// 0 to 1, fixed to the screen like the paper. Arithmetic, because a texture read costs more under software rendering.
float inkGrain()
{
    uvec2 pixel = uvec2(gl_FragCoord.xy);
    uvec2 hash = uvec2(pixel.x, pixel.x >> 2) * 0x9E3779B1u ^ uvec2(pixel.y, pixel.y >> 1) * 0x85EBCA77u;
    hash = (hash ^ hash >> 15) * 0x2C1B3C6Du >> 24;
    return .2 + dot(vec2(ivec2(hash)), vec2(.38, .22) / 255);
}

// With the keyword SEE_THROUGH, leaves out what lies in front of the player, so that no house hides them. The edge is that of a
// dry brush. `nearest` is the distance in metres from the player's chest at which this begins.
void cutWindow(float nearest)
{
#ifdef SEE_THROUGH
    vec2 sight = inkSight(worldPosition);
    float range = distance(cameraPosition, _CharacterPos.xyz);
    // All surfaces share one edge on screen, whatever their distance.
    float aside = sight.x * range / (range - sight.y);
    // The floor on which the player stands hides nothing. The grain below shifts this edge by up to .14 m.
    float underfoot = _CharacterPos.y + .2 - worldPosition.y;
    if (max(max(aside - _WindowRadius, nearest - sight.y), underfoot) + .45 * (inkGrain() - .5) < 0) discard;
#endif
}

// The last step of an opaque surface: haze, then paper grain.
vec4 inkFinish(vec3 color)
{
    return vec4(inkFogged(color) * (.94 + .12 * inkGrain()), 1);
}

#endif
