// A bar in a frame of ink, for images without a picture. What it lost a moment ago is still seen behind what is left.
like Interface

properties
  _Float1  float  1                    // the share that it shows
  _Float2  float  0                    // how fast waves run through it, in its lengths a second
  _Float3  float  1                    // the share that follows
  _Color0  color  0.82 0.42 0.30 1     // of the share: at its upper edge, in the middle, at its lower edge
  _Color1  color  0.71 0.26 0.18 1
  _Color2  color  0.54 0.19 0.14 1
  _Color3  color  0.95 0.84 0.55 1     // of the share that follows

fragment
  // Pixels to the edge of a plaque with cut corners; negative outside.
  float inside(vec2 place, vec2 size, float cut)
  {
      vec2 edge = min(place, size - place);
      return min(min(edge.x, edge.y), (edge.x + edge.y - cut) * 0.7071);
  }

  void main()
  {
      vec2 size = 1 / max(vec2(length(vec2(dFdx(uv.x), dFdy(uv.x))), length(vec2(dFdx(uv.y), dFdy(uv.y)))), 0.0001);
      float edge = inside(uv * size, size, size.y * 0.3);
      float rim = clamp(size.y * 0.12, 1, 3);

      // The shares lie within the frame, so that a full bar and an empty one look so.
      float along = (uv.x * size.x - rim) / (size.x - 2 * rim);
      float soft = 1 / size.x;
      vec4 front = uv.y > 0.5 ? mix(_Color1, _Color0, uv.y * 2 - 1) : mix(_Color2, _Color1, uv.y * 2);
      front.rgb *= 1 + 0.10 * sin((uv.x - time * _Float2) * 12.566) * step(0.001, abs(_Float2));

      vec4 color = vec4(0.15, 0.19, 0.23, 0.55);
      color = mix(color, _Color3, _Color3.a * (1 - smoothstep(_Float3 - soft, _Float3, along)));
      color = mix(color, front, front.a * (1 - smoothstep(_Float1 - soft, _Float1, along)));
      color = mix(vec4(0.15, 0.19, 0.23, 1), color, clamp(edge - rim + 0.5, 0, 1));
      result = vec4(color.rgb, color.a * clamp(edge + 0.5, 0, 1)) * tint;
      if (result.a < 0.001) discard;
  }
