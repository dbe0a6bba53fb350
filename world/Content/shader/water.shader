// Calm water: two wave layers scroll in opposite directions. _Drift is in UV units per second.
properties
  _MainTex  texture  white
  _Color    color    1 1 1 1
  _Drift    vector   0.01 0.004

pass

fragment
  void main()
  {
      vec3 near = texture(_MainTex, uv + _Drift.xy * time).rgb;
      vec3 far = texture(_MainTex, uv * 0.4 - _Drift.xy * time).rgb;
      result = vec4(mix(near, far, 0.35) * _Color.rgb, 1);
  }
