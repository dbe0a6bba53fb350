// Unlit, tinted and alpha-blended: the default for canvases, text and the immediate GUI. Masks set the stencil values.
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
      // Transparent pixels of a mask must not write to the stencil buffer.
      if (result.a < 0.001) discard;
  }
