// Copies a texture unchanged.
properties
  _MainTex  texture  clear

pass
  cull   off
  test   always
  write  off

fragment
  void main()
  {
      result = texture(_MainTex, uv);
  }
