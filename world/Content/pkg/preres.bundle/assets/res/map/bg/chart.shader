// The areas of the small and the big map. A vertex's height is twice the number of its layer, plus its depth inside the shape,
// which is 0 at the edge. The packer's MapChart writes it, and the game draws the meshes one metre higher.
include shader/noise

pass
  cull   off

fragment
  // Wilds, ground, road, water, rock, building, tree. Alpha is the strength of the outline.
  const vec4 layers[7] = vec4[](
      vec4(.66, .78, .70, 0), vec4(.90, .91, .80, .7), vec4(.98, .95, .87, .22), vec4(.66, .79, .85, .6),
      vec4(.55, .58, .56, .8), vec4(.80, .58, .42, .9), vec4(.40, .60, .52, .6));
  const float rock = 4, building = 5, tree = 6;
  const vec3 ink = vec3(.15, .19, .23);

  // The tiles of a roof, or a few strokes down the dark side of a mountain.
  float slopeLines(float layer, float depth, float shade, vec2 uphill, float pixelsPerMetre)
  {
      const float linesPerMetre = 1.4;
      float line = dot(worldPosition.xz, vec2(-uphill.y, uphill.x)) * linesPerMetre;
      if (layer == rock) line += 2.4 * valueNoise(worldPosition.xz * .6);
      float pixels = abs(fract(line) - .5) / linesPerMetre * pixelsPerMetre;
      if (layer == building) return .2 * shade + .2 * clamp(1.6 - pixels, 0, 1);
      float width = 9 * depth * (cornerValue(vec2(floor(line))) - .3);
      return shade * (.15 + .55 * clamp(width - pixels, 0, 1));
  }

  void main()
  {
      float height = worldPosition.y - 1, layer = floor(height / 2 + .5), depth = height - layer * 2;
      vec2 right = dFdx(worldPosition.xz), up = dFdy(worldPosition.xz);
      // The offset keeps the slope from being zero on a ridge.
      vec2 slope = normalize(vec2(dFdx(depth), dFdy(depth)) + .00001);
      // Rocks and trees have ragged edges.
      float torn = layer == rock || layer == tree ? depth - .34 * valueNoise(worldPosition.xz * .9) : depth;
      float pixels = torn / max(length(vec2(dFdx(torn), dFdy(torn))), .0001);
      if (pixels <= 0) discard;
      vec4 paint = layers[int(layer)];
      vec3 wash = paint.rgb * (.95 + .09 * valueNoise(worldPosition.xz * .22 + layer));
      float line = clamp(2.6 - pixels, 0, 1) * paint.a;
      if (layer == rock || layer == building)
      {
          // The light comes from the upper left.
          float shade = smoothstep(-.3, .9, dot(slope, vec2(-.6, .8)));
          line = max(line, slopeLines(layer, depth, shade, normalize(slope.x * right + slope.y * up), 1 / length(right)));
      }
      result = vec4(mix(wash, ink, line), 1);
  }
