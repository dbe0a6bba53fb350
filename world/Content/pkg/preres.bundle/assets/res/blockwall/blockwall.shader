// A barrier that is seen from both sides. Its pattern sways, and a band of light climbs it.
properties
  _MainTex    texture  white
  _TintColor  color    1 1 1 1

pass
  queue  transparent
  blend  alpha
  cull   off
  write  off

fragment
  void main()
  {
      float sway = sin(time * 1.6 + uv.x * 7 + uv.y * 4) * .012 * uv.y;
      result = texture(_MainTex, vec2(uv.x + sway, clamp(uv.y, .004, .996))) * _TintColor * tint;
      result.a *= .85 + .15 * sin(uv.y * 9 - time * 2.5);
  }
