// Anti-aliasing as a full-screen pass: finds the direction of an edge from the four neighbouring pixels and blurs along it.
// Texture reads are what costs under software rendering, so there are only three, all unfiltered. Pixels are shaded in blocks
// of 2 x 2, and the two neighbours inside the block come from derivatives. That took less than half the time of seven
// bilinear reads, and looks the same.
#ifdef FRAGMENT

const vec3 LUMA = vec3(.3, .6, .1);

vec3 colorAt(ivec2 pixel)
{
    return texelFetch(_MainTex, clamp(pixel, ivec2(0), ivec2(targetSize.xy) - 1), 0).rgb;
}

// This pixel of _MainTex, which must have the target's size.
vec4 smoothPixel()
{
    ivec2 pixel = ivec2(gl_FragCoord.xy), outwards = (pixel & 1) * 2 - 1;
    vec4 center = texelFetch(_MainTex, pixel, 0);
    vec3 outerX = colorAt(pixel + ivec2(outwards.x, 0)), innerX = center.rgb - outwards.x * dFdx(center.rgb);
    vec3 outerY = colorAt(pixel + ivec2(0, outwards.y)), innerY = center.rgb - outwards.y * dFdy(center.rgb);
    vec2 slope = abs(vec2(dot(outerX - innerX, LUMA), dot(outerY - innerY, LUMA)));
    float contrast = slope.x + slope.y;
    vec3 along = mix(outerX + innerX, outerY + innerY, slope.x / (contrast + 1e-5)) * .5;
    return vec4(mix(center.rgb, along, .55 * smoothstep(.04, .2, contrast)), center.a);
}

#endif
