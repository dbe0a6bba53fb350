// Smooth value noise without a texture, for the ragged edge of a wash. Too costly for surfaces that fill the screen for long.

float cornerValue(vec2 corner)
{
    return fract(sin(dot(corner, vec2(12.9898, 78.233))) * 43758.55);
}

// 0 to 1, with features about one unit wide.
float valueNoise(vec2 position)
{
    vec2 cell = floor(position), blend = smoothstep(0, 1, position - cell);
    return mix(
        mix(cornerValue(cell), cornerValue(cell + vec2(1, 0)), blend.x),
        mix(cornerValue(cell + vec2(0, 1)), cornerValue(cell + 1), blend.x), blend.y);
}

// Three octaves: large lobes with a fibrous fringe.
float washNoise(vec2 position)
{
    return valueNoise(position) * .6 + valueNoise(position * 3.1) * .27 + valueNoise(position * 11.3) * .13;
}
