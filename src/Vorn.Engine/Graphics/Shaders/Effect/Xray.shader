// An after-image: a translucent shape with a strong rim that shows through walls and fades within a second.
properties
  _MainColor  color  1 1 1 1
  _Percent    float  0        // seconds shown

pass
  queue  transparent
  blend  alpha
  test   always
  write  off

fragment
  void main()
  {
      float facing = abs(dot(normalize(worldNormal), normalize(cameraPosition - worldPosition)));
      float rim = 1 - smoothstep(.3, .55, facing);
      result = vec4(_MainColor.rgb * mix(1, .6, rim), _MainColor.a * mix(.25, .9, rim) * (1 - smoothstep(0, 1, _Percent)));
  }
