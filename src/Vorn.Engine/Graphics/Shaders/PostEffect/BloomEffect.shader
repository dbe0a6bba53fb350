// A glow around bright, strong colours. The world is painted on pale paper, which is far above any useful threshold, so
// brightness alone would wash everything out: only saturated colours glow, and they tint what is around them.
include fxaa

keywords FXAA      // the source has not been anti-aliased yet

properties
  _MainTex         texture  clear
  _BlurTex         texture  clear
  _ColorThreshold  color    0.45 0.38 0.38 1
  _Offsets         vector   1 0 0 0
  _BloomColor      color    1 1 1 1
  _BloomFactor     float    0.6

// The bright part, premultiplied by its strength.
pass
fragment
  void main()
  {
      vec3 color = texture(_MainTex, uv).rgb;
      vec3 excess = max(color - _ColorThreshold.rgb, 0) / max(1 - _ColorThreshold.rgb, .001);
      float chroma = max(color.r, max(color.g, color.b)) - min(color.r, min(color.g, color.b));
      float strength = smoothstep(.3, .9, max(excess.r, max(excess.g, excess.b))) * smoothstep(.22, .42, chroma);
      result = vec4(color, 1) * strength;
  }

// A nine-texel Gaussian blur in five bilinear reads; _Offsets is the step in texels.
pass
fragment
  vec4 pairAt(float steps)
  {
      vec2 offset = _Offsets.xy * targetSize.zw * steps;
      return texture(_MainTex, uv + offset) + texture(_MainTex, uv - offset);
  }

  void main()
  {
      result = texture(_MainTex, uv) * .228 + pairAt(1.385) * .316 + pairAt(3.231) * .07;
  }

// Combines. Dark pixels gain light; pale ones, which have no room for it, take on the glow's colour. Alpha is kept for previews.
// The source has the target's size, so it is read unfiltered, which is cheaper under software rendering.
pass
fragment
  void main()
  {
  #ifdef FXAA
      vec4 source = smoothPixel();
  #else
      vec4 source = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0);
  #endif
      vec4 glow = texture(_BlurTex, uv) * _BloomColor * _BloomFactor;
      vec3 tinted = source.rgb * (1 - (glow.a - glow.rgb) * .7);
      result = vec4(tinted + glow.rgb * (1 - tinted) * .6, source.a);
  }
