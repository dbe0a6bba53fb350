// The largest circle in the middle of a texture of any shape. The sprite must be the whole texture, on a square element.
like Interface

fragment
  void main()
  {
      vec2 size = vec2(textureSize(_MainTex, 0));
      vec2 at = 0.5 + (uv - 0.5) * min(size.x, size.y) / size;

      // A photo is far larger than its element and has no mipmaps, so 4 x 4 samples are spread over the pixel.
      vec2 pixel = fwidth(at);
      vec3 sum = vec3(0.0);
      for (int i = 0; i < 16; i++) sum += texture(_MainTex, at + (vec2(i % 4, i / 4) - 1.5) / 4.0 * pixel).rgb;

      float coverage = clamp((0.5 - length(uv - 0.5)) / fwidth(uv.x), 0.0, 1.0);
      result = vec4(sum / 16.0, coverage) * tint;
      if (result.a < 0.001) discard;
  }
