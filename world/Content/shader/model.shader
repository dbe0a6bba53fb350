// Imported scenery that is opaque or cut out. It works on any mesh.
include shader/ink
include shader/model

properties
  _MainTex  texture  white
  _Cull     float    0      // 2 for a two-sided material
  _Cutoff   float    .5     // with CUT_OUT, anything less opaque is not drawn

keywords CUT_OUT

pass

vertex
  void main() { inkVertex(); }

fragment
  void main()
  {
      vec4 color = modelColor();
  #ifdef CUT_OUT
      if (color.a < _Cutoff) discard;
  #endif
      result = inkFinish(color.rgb);
  }
