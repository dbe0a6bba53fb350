// The ground that a skill is about to hit: a thin wash inside a brush line, and a stronger wash that spreads from the near edge
// and reaches the line with the hit. The game sets the fill as the u offset of _MainTex; v runs from the near edge to the far
// one. The second coordinates are 1 on the left and the right edge, and fall by 1 per metre.
include shader/noise

properties
  _MainTex  texture  white
  _Color    color    1 0 0 1

pass
  queue  transparent
  blend  alpha
  cull   off
  write  off
  bias   -2 -2

shared
  varying vec2 insideSides;

vertex
  void main()
  {
      standardVertex();
      insideSides = 1 - vertexUv2;
      // Moved along the line of sight, which changes only the depth, to clear bumps in the ground.
      gl_Position = worldToClip * vec4(worldPosition + normalize(cameraPosition - worldPosition) * .45, 1);
  }

fragment
  void main()
  {
      // Distances are in metres. A pixel's step in v, against its step on the ground, gives the shape's depth.
      mat2 pixel = mat2(dFdx(worldPosition.xz), dFdy(worldPosition.xz));
      float depth = 1 / length(vec2(dFdx(uv.y), dFdy(uv.y)) * inverse(pixel)), blur = length(pixel[0]) * 1.5;
      float lobes = valueNoise(worldPosition.xz * 1.3), grain = valueNoise(worldPosition.xz * 7);
      float fill = uv.x, inside = min((1 - uv.y) * depth, min(insideSides.x, insideSides.y));

      // Like drying watercolour, each wash is darkest at its rim.
      float behindFront = (fill - uv.y) * depth + (lobes - .5) * .36 + (grain - .5) * .1;
      float spread = clamp(behindFront / blur, 0, 1) * (.17 + .13 * lobes + .3 * exp(-max(behindFront, 0) * 5));
      float wash = .2 + .04 * grain + .2 * exp(-inside * 3) + spread + .14 * smoothstep(.8, 1, fill);

      float line = clamp((.035 + .085 * lobes + .025 * grain - inside) / blur, 0, 1);
      float alpha = max(min(wash, .8), line * .95) * clamp((inside - .025 * grain) / blur, 0, 1);
      // The wash is brighter than the line; at the same strength it would turn brown on grass.
      result = vec4(_Color.rgb * mix(vec3(1.17, .95, .85), vec3(.72), line), _Color.a * alpha);
  }
