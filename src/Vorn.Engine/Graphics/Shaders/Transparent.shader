// Textured, unlit and alpha-blended.
properties
  _MainTex  texture  white
  _Color    color    1 1 1 1

pass
  queue  transparent
  blend  alpha
  cull   off
  write  off

fragment
  void main()
  {
      result = texture(_MainTex, uv) * _Color * tint;
  }
