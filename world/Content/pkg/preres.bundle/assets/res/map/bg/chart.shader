// The areas of the small and the big map. A vertex's height is twice the number of its layer, plus its distance in metres from
// the shape's edge; the packer's MapChart writes it, and the game draws the meshes one metre higher.
include shader/noise

pass
  cull   off

fragment
  // Wilds, ground, road, water, rock, building, tree. Alpha is the strength of the outline.
  const vec4 layers[7] = vec4[](
      vec4(.66, .78, .70, 0), vec4(.90, .91, .80, .7), vec4(.98, .95, .87, .22), vec4(.66, .79, .85, .6),
      vec4(.55, .58, .56, .8), vec4(.80, .58, .42, .9), vec4(.40, .60, .52, .6));

  void main()
  {
      float height = worldPosition.y - 1, layer = floor(height / 2 + .5), inside = layer * 2 - height;
      float pixels = inside / max(length(vec2(dFdx(inside), dFdy(inside))), .0001);
      if (pixels <= 0) discard;
      vec4 paint = layers[int(layer)];
      vec3 wash = paint.rgb * (.95 + .09 * valueNoise(worldPosition.xz * .22 + layer));
      float line = clamp(2.6 - pixels, 0, 1) * paint.a;
      result = vec4(mix(wash, vec3(.15, .19, .23), line), 1);
  }
