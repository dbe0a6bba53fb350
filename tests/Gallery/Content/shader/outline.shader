// Outlined text: the outline's alpha is the maximum of 12 samples on a circle around the pixel.
properties
  _MainTex           texture  clear
  _OutlineColor      color    0 0 0 1
  _OutlineOffset     float    1            // in texels of the glyph texture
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
  void main()
  {
      vec2 reach = _OutlineOffset / vec2(textureSize(_MainTex, 0));
      float around = 0;
      for (int i = 0; i < 12; i++)
      {
          float angle = i * 0.5236;
          around = max(around, texture(_MainTex, uv + reach * vec2(cos(angle), sin(angle))).a);
      }
      float inside = texture(_MainTex, uv).a;
      around = max(around, inside) * _OutlineAlpha;
      vec3 color = mix(_OutlineColor.rgb, tint.rgb, inside);
      result = vec4(color, max(around, inside) * tint.a);
      if (result.a < 0.001) discard;
  }
