// The live image soaks through the frozen one like water through paper, with pigment gathering at the wet edge.
include shader/noise

properties
  _MainTex  texture  clear
  _OldTex   texture  clear
  _Percent  float    1          // 0 shows the frozen image, 1 the live one
  _Cover    color    0 0 0 0    // shown where there is no frozen image; transparent leaves the live one
  _Round    float    0          // 0 spreads from blots all over the screen, 1 as a circle from its centre

pass

fragment
  void main()
  {
      vec4 live = texture(_MainTex, uv), frozen = texture(_OldTex, uv);
      vec2 size = targetSize.xy / length(targetSize.xy), position = (uv - .5) * size * 2;
      // The progress, 0 to 1, at which the wet edge reaches this pixel.
      float arrival = mix(washNoise(position * 2.2 + 9), length(position), _Round);
      float wet = _Percent * 1.1 - .05 - arrival;
      float edge = smoothstep(-.008, 0, wet) * (1 - smoothstep(0, .05, wet));
      vec3 old = mix(mix(live.rgb, _Cover.rgb, _Cover.a), frozen.rgb, frozen.a);
      vec3 color = mix(old, live.rgb, smoothstep(-.008, .004, wet));
      result = vec4(mix(color, vec3(.149, .192, .227), edge * edge * .7 * max(frozen.a, _Cover.a)), live.a);
  }
