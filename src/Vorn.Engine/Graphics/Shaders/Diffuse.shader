// Textured and lit by the directional light.
properties
  _MainTex  texture  white
  _Color    color    1 1 1 1

pass

fragment
  void main()
  {
      vec3 light = ambientColor + lightColor * max(0, -dot(normalize(worldNormal), lightDirection));
      vec4 surface = texture(_MainTex, uv) * _Color * tint;
      result = vec4(surface.rgb * light, 1);
  }
