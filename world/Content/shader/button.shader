// A button whose state is a material property: brightened when selected, desaturated when disabled.
like Interface

properties
  _Float0  float  0      // -1 disabled, -2 hidden
  _Float1  float  0      // 0 normal, 1 selected, 2 highlighted

fragment
  void main()
  {
      vec4 color = texture(_MainTex, uv) * tint;
      float light = dot(color.rgb, vec3(0.3, 0.59, 0.11));
      // Leave the dark outline unchanged.
      float inner = smoothstep(0.2, 0.4, light);
      if (_Float0 < -1.5) color.a = 0;
      else if (_Float0 < -0.5) color.rgb = mix(vec3(light), vec3(0.86, 0.85, 0.81), 0.35);
      else if (_Float1 > 1.5) color.rgb = mix(color.rgb, vec3(1, 0.96, 0.83), inner * (0.25 + 0.15 * sin(time * 5)));
      else if (_Float1 > 0.5) color.rgb = mix(color.rgb, vec3(1, 0.96, 0.83), inner * 0.35);
      result = color;
      if (result.a < 0.001) discard;
  }
