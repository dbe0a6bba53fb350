// A tinted sprite. With DRIES, a falling vertex alpha eats it away like drying ink instead of fading it.

include shader/ink
include shader/noise
include shader/fx

properties
  _MainTex    texture  white
  _TintColor  color    1 1 1 1
  _Area       vector   0 0 0 0
  _Pull       float    0.15     // metres towards the camera

keywords DRIES INTERFACE

pass
  queue  transparent
  blend  alpha
  cull   off
  write  off

vertex
  void main() { fxVertex(); }

fragment
  void main()
  {
      vec4 paint = texture(_MainTex, uv);
  #ifdef DRIES
      float ink = tint.a * 1.1 - .05 - .6 * valueNoise(uv * 55) - .4 * valueNoise(uv * 210);
      float alpha = fxCover(ink) * mix(.6, .95, smoothstep(0, .4, ink));
  #else
      float alpha = tint.a;
  #endif
      result = fxFinish(paint.rgb * tint.rgb, paint.a * alpha);
  }
