// Ink-brush look: two-tone shading with an inverted-hull outline.
name Gallery/Ink

properties
  _MainTex  texture  white
  _Ink      color    0.149 0.192 0.227 1
  _Shade    color    0.68 0.72 0.74 1
  _Line     float    3                    // in pixels

pass
  cull  front
  bias  0 200                             // depth bias, so the outline shows only at the silhouette and not in creases

vertex
  void main()
  {
      standardVertex();
      vec2 outwards = (worldToClip * vec4(worldNormal, 0)).xy * targetSize.xy;
      gl_Position.xy += normalize(outwards) * 2 * _Line * targetSize.zw * gl_Position.w;
  }

fragment
  void main() { result = _Ink; }

pass

vertex
  void main() { standardVertex(); }

fragment
  void main()
  {
      float light = -dot(normalize(worldNormal), lightDirection);
      float softness = fwidth(light);
      vec3 tone = mix(_Shade.rgb, vec3(1), smoothstep(-softness, softness, light - 0.25));
      result = vec4(texture(_MainTex, uv).rgb * tone, 1);
  }
