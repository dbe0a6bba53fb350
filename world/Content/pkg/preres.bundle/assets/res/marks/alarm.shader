// The ground that a skill is about to hit: a thin wash with a line along its far edge, and a stronger wash that spreads from
// the near edge. The game sets the fill as the u offset of _MainTex; v runs from the near edge to the far one.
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

vertex
  void main()
  {
      standardVertex();
      // Moved along the line of sight, which changes only the depth, to clear bumps in the ground.
      gl_Position = worldToClip * vec4(worldPosition + normalize(cameraPosition - worldPosition) * .3, 1);
  }

fragment
  void main()
  {
      float fill = uv.x, pixel = fwidth(uv.y), noise = valueNoise(worldPosition.xz * 2.5) + valueNoise(worldPosition.xz * 9) * .4;
      float behindFront = (fill - uv.y) / pixel + (noise - .7) * 7;
      // Like drying watercolour, the wash is darkest at its rim.
      float wash = clamp(behindFront, 0, 1) * (.22 + .1 * noise + .33 * exp(-max(behindFront, 0) / 7));
      float fromEdge = (1 - uv.y) / pixel;
      float line = clamp(2.2 + noise * 2 - fromEdge, 0, 1);
      result = vec4(_Color.rgb * mix(1, .72, line), _Color.a * max(.2 + wash, line * .95) * clamp(fromEdge, 0, 1));
  }
