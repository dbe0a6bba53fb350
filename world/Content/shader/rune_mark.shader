// The ring around a rune, which shows the state of its slot.
like Interface

properties
  _Float0  float  0      // 0 empty, 1 selected, 2 occupied, 3 locked
  _Float1  float  0      // 1 while selected

fragment
  void main()
  {
      vec4 color = texture(_MainTex, uv) * tint;
      float light = dot(color.rgb, vec3(0.3, 0.59, 0.11));
      if (_Float0 > 2.5) color.rgb = vec3(light) * 0.8;
      else if (_Float0 < 0.5) color.a *= 0.5;
      if (_Float1 > 0.5) color.rgb = mix(color.rgb, vec3(0.95, 0.84, 0.55), 0.5 + 0.2 * sin(time * 5));
      result = color;
      if (result.a < 0.001) discard;
  }
