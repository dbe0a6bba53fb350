// Bare paper with three washes of grass. Each wash is the baked depth of the grass plus noise, cut at a threshold, and is
// darker along its rim like dried watercolour.
include shader/ink
include shader/terrain

keywords REALTIME_SHADOW_ON

properties
  _MainTex  texture  white
  _Bare     color    .957 .925 .859 1
  _Worn     color    .886 .827 .706 1
  _Thin     color    .76 .82 .66 1
  _Middle   color    .56 .73 .62 1
  _Deep     color    .29 .51 .443 1
  _Bank     color    .74 .66 .52 1

pass
  queue ground

vertex
  void main() { terrainVertex(); }

fragment
  // How much of a wash covers the paper: nothing below `edge`, and `rim` more just above it.
  float wash(float grass, float edge, float body, float rim)
  {
      return band(edge, .008, grass) * (body + rim * band(edge + .026, -.055, grass));
  }

  void main()
  {
      GroundMap map = readGroundMap();
      vec3 noise = texture(_MainTex, worldPosition.xz * .17).rgb;
      float fine = noise.r - .5, coarse = noise.g, grass = map.grass + .22 * fine;

      vec3 color = mix(_Bare.rgb, _Worn.rgb, .25 + .55 * coarse * band(.3, .3, tint.g + .4 * fine));
      color = mix(color, _Thin.rgb, wash(grass, .36, .42 + .25 * coarse, .3));
      color = mix(color, _Middle.rgb, wash(grass, .56, .35 + .25 * coarse, .25));
      color = mix(color, _Deep.rgb, wash(grass, .72, .16 + .15 * coarse, .12));
      color = mix(color, mix(_Deep.rgb, INK, .4), .6 * noise.b * step(.56, grass));
      color = mix(color, _Bank.rgb, .7 * band(.22, -.04, map.shore + .2 * fine));
      color *= mix(vec3(1), SHADE, .62 * band(.4, .1, map.shadow + .3 * fine) + .3 * map.shadow);
      result = inkFinish(color);
  }
