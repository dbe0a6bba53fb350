// Anti-aliasing without any other filter.
include fxaa

properties
  _MainTex  texture  clear

pass

fragment
  void main() { result = smoothPixel(); }
