// Ground markers: transparent, unlit, and depth-biased to draw over the ground.
properties
  _MainTex  texture  white
  _Color    color    1 1 1 1

pass
  queue  transparent
  blend  alpha
  cull   off
  write  off
  bias   -1 -1

fragment
  void main()
  {
      result = texture(_MainTex, uv) * _Color * tint;
  }
