// An ink-framed bar for images without a sprite. A trailing fill shows the amount that was just lost.
like Interface

properties
  _Float1  float  1                    // fill fraction
  _Float2  float  0                    // wave speed, in bar lengths per second
  _Float3  float  1                    // trailing fill fraction
  _Color0  color  0.82 0.42 0.30 1     // fill gradient: top, middle, bottom
  _Color1  color  0.71 0.26 0.18 1
  _Color2  color  0.54 0.19 0.14 1
  _Color3  color  0.95 0.84 0.55 1     // trailing fill colour
  _Wash     float  0                   // 1 tones saturated colours down to pigments on paper
  _Layered  float  0                   // 1 fills the whole background with _Color3; the trailing fill is then pale

fragment
  // Signed distance in pixels to the edge of a rectangle with cut corners; negative outside.
  float edgeDistance(vec2 point, vec2 size, float cut)
  {
      vec2 edge = min(point, size - point);
      return min(min(edge.x, edge.y), (edge.x + edge.y - cut) * 0.7071);
  }

  vec3 wash(vec3 color)
  {
      vec3 pigment = mix(color, vec3(dot(color, vec3(0.35, 0.45, 0.2))), 0.48);
      return mix(color, vec3(0.13, 0.14, 0.14) + pigment * vec3(1.0, 0.88, 0.82), _Wash);
  }

  void main()
  {
      vec2 size = 1 / max(vec2(length(vec2(dFdx(uv.x), dFdy(uv.x))), length(vec2(dFdx(uv.y), dFdy(uv.y)))), 0.0001);
      float edge = edgeDistance(uv * size, size, size.y * 0.3);
      float rim = clamp(size.y * 0.12, 1, 3);

      // Measure the fill inside the frame, so that 0 looks empty and 1 looks full.
      float along = (uv.x * size.x - rim) / (size.x - 2 * rim);
      float soft = 1 / size.x;
      vec4 front = uv.y > 0.5 ? mix(_Color1, _Color0, uv.y * 2 - 1) : mix(_Color2, _Color1, uv.y * 2);
      front.rgb = wash(mix(front.rgb, _Color1.rgb, 0.7 * _Wash));
      front.rgb *= 1 + 0.10 * sin((uv.x - time * _Float2) * 12.566) * step(0.001, abs(_Float2));

      vec4 color = mix(vec4(0.15, 0.19, 0.23, 0.55), vec4(wash(_Color3.rgb) * 0.72, 1), _Layered);
      vec4 trail = mix(_Color3, vec4(0.99, 0.96, 0.88, 1), _Layered);
      color = mix(color, trail, trail.a * (1 - smoothstep(_Float3 - soft, _Float3, along)));
      color = mix(color, front, front.a * (1 - smoothstep(_Float1 - soft, _Float1, along)));
      color = mix(vec4(0.15, 0.19, 0.23, 1), color, clamp(edge - rim + 0.5, 0, 1));
      result = vec4(color.rgb, color.a * clamp(edge + 0.5, 0, 1)) * tint;
      if (result.a < 0.001) discard;
  }
