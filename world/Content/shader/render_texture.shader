// Shows what a camera has rendered over a clear background. Such colours are already multiplied by their alpha, so ordinary
// alpha blending would darken soft edges and effects.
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
  blend  premultiplied
  cull   off
  test   always
  write  off

fragment
  void main() { result = texture(_MainTex, uv) * vec4(tint.rgb * tint.a, tint.a); }
