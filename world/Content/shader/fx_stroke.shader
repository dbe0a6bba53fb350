// A brush stroke: u runs along it and v across. The vertex alpha is how much ink the brush holds. As it falls the stroke
// splits into hairs and breaks up, from the second edge first, instead of turning pale.

include shader/ink
include shader/noise
include shader/fx

properties
  _TintColor  color   1 1 1 1
  _Area       vector  0 0 0 0
  _Pull       float   0.15      // metres towards the camera
  _Bristles   float   6         // across the stroke

keywords INTERFACE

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
      float pixel = fwidth(uv.y);
      // Single hairs blend into their average where they get finer than a pixel.
      float hairs = mix(valueNoise(uv * vec2(9, _Bristles * 3.1)), .5, smoothstep(.5, 1.2, pixel * _Bristles * 3.1));
      float bristles = .55 * valueNoise(uv * vec2(3.5, _Bristles)) + .45 * hairs;
      float ink = (bristles - .5) * 3.8 + tint.a * 2.6 - 1.45 - uv.y * 1.1;
      float edges = clamp(min(uv.y, 1 - uv.y) / pixel + .3, 0, 1);
      // Where the ink is about to run out, the paper shows through.
      float thickness = mix(.7, .97, smoothstep(0, .8, ink + (inkGrain() - .5) * .9));
      result = fxFinish(tint.rgb, fxCover(ink) * edges * thickness);
  }
