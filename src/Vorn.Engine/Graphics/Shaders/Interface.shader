// Plain, tinted and blended: what canvases, texts and the immediate GUI are drawn with. Masks set the stencil values.
properties
  _MainTex           texture  white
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
      result = texture(_MainTex, uv) * tint;
      // What a mask doesn't show, it doesn't open either.
      if (result.a < 0.001) discard;
  }
