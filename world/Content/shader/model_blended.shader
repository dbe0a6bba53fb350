// Imported scenery with translucent parts. Its solid parts are drawn first and write depth, so that leaves and panes hide each
// other correctly in whatever order the mesh lists them.
include shader/ink
include shader/model

properties
  _MainTex  texture  white
  _Cull     float    0      // 2 for a two-sided material

shared
  const float SOLID = .95;

vertex
  void main() { inkVertex(); }

pass

fragment
  void main()
  {
      vec4 color = modelColor();
      if (color.a < SOLID) discard;
      result = inkFinish(color.rgb);
  }

pass
  queue  transparent
  blend  alpha
  write  off

fragment
  void main()
  {
      vec4 color = modelColor();
      if (color.a >= SOLID || color.a < .01) discard;
      result = vec4(inkFogged(color.rgb), color.a);
  }
