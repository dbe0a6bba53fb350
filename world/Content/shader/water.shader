// Opaque water that deepens away from the shore. Broken lines of bare paper follow the shore and travel slowly towards it,
// while the noise that bends and breaks them drifts by _Drift metres a second.
include shader/ink
include shader/terrain

keywords REALTIME_SHADOW_ON

properties
  _MainTex  texture  white
  _Shallow  color    .71 .817 .827 1
  _Deep     color    .425 .585 .65 1
  _Ripple   color    .957 .925 .859 1
  _Drift    vector   .22 -.05

pass
  queue ground

vertex
  void main()
  {
      terrainVertex();
      uv = (worldPosition.xz - _Drift.xy * time) * vec2(.07, .16);
  }

fragment
  void main()
  {
      GroundMap map = readGroundMap();
      vec2 noise = texture(_MainTex, uv).rg;
      float depth = -map.shore, fine = noise.r - .5, coarse = noise.g - .5;

      vec3 color = mix(_Shallow.rgb, _Deep.rgb, smoothstep(0, 1.3, depth + .6 * coarse));
      float ripple = abs(fract(3.2 * depth + 1.4 * fine + .12 * time) - .5);
      color = mix(color, _Ripple.rgb, .75 * band(.07, -.05, ripple) * band(-.05, .1, coarse));
      color *= mix(vec3(1), SHADE, .6 * band(.4, .2, map.shadow));
      color = mix(color, _Ripple.rgb, .7 * band(.2, -.02, depth + .2 * fine));
      color = mix(color, INK, .75 * band(.075, -.02, depth + .1 * coarse));
      result = inkFinish(color);
  }
