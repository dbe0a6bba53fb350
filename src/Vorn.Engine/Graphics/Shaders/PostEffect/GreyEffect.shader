// Drains the colour, leaving ink on faintly warm paper. _greyScale 0 changes nothing.
properties
  _MainTex    texture  clear
  _greyScale  float    1

pass

fragment
  void main()
  {
      vec4 source = texture(_MainTex, uv);
      float luma = dot(source.rgb, vec3(.299, .587, .114));
      vec3 grey = luma * mix(vec3(.94, .99, 1.04), vec3(1, .99, .965), luma);
      result = vec4(mix(source.rgb, grey, _greyScale), source.a);
  }
