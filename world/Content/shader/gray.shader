// Greyscale in diluted-ink tones, for disabled elements.
like Interface

fragment
  void main()
  {
      vec4 color = texture(_MainTex, uv) * tint;
      float light = dot(color.rgb, vec3(0.3, 0.59, 0.11));
      result = vec4(mix(vec3(0.30, 0.34, 0.36), vec3(0.86, 0.85, 0.81), light), color.a);
      if (result.a < 0.001) discard;
  }
