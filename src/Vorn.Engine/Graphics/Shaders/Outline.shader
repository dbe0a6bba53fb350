// Like Interface, for outlined text. Glyphs are padded for an outline of up to three pixels.
properties
  _MainTex           texture  white
  _OutlineColor      color    0 0 0 1
  _OutlineOffset     float    1
  _OutlineAlpha      float    1
  _Stencil           float    0
  _StencilComp       float    0
  _StencilOp         float    0
  _StencilReadMask   float    255
  _StencilWriteMask  float    255
  _ColorMask         float    15

pass
  queue  transparent
  blend  alpha
  cull   off
  test   always
  write  off

fragment
  float coverage(vec2 direction)
  {
      return texture(_MainTex, uv + direction * _OutlineOffset / vec2(textureSize(_MainTex, 0))).a;
  }

  void main()
  {
      vec4 text = texture(_MainTex, uv) * tint;
      // Sample the glyph at offsets in eight directions.
      float straight = max(max(coverage(vec2(1, 0)), coverage(vec2(-1, 0))), max(coverage(vec2(0, 1)), coverage(vec2(0, -1))));
      float diagonal = max(max(coverage(vec2(0.7, 0.7)), coverage(vec2(-0.7, 0.7))), max(coverage(vec2(0.7, -0.7)), coverage(vec2(-0.7, -0.7))));
      float outline = max(straight, diagonal) * _OutlineColor.a * _OutlineAlpha * tint.a;
      float below = outline * (1 - text.a);
      float alpha = text.a + below;
      if (alpha < 0.001) discard;
      result = vec4((text.rgb * text.a + _OutlineColor.rgb * below) / alpha, alpha);
  }
