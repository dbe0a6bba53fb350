// Anti-aliasing as a full-screen pass: finds the direction of an edge from the brightness at the pixel's corners and blurs
// along it.
properties
  _MainTex  texture  clear

pass

fragment
  vec3 colorAt(vec2 pixels)
  {
      return textureLod(_MainTex, uv + pixels * targetSize.zw, 0).rgb;
  }

  float lumaAt(vec2 pixels)
  {
      return dot(colorAt(pixels), vec3(.3, .6, .1));
  }

  void main()
  {
      result = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0);
      float rising = lumaAt(vec2(.5, .5)) - lumaAt(vec2(-.5, -.5)), falling = lumaAt(vec2(.5, -.5)) - lumaAt(vec2(-.5, .5));
      vec2 along = vec2(falling - rising, falling + rising);
      float contrast = length(along);
      if (contrast > .04)
      {
          along *= .8 / contrast;
          result.rgb = mix(result.rgb, (colorAt(along) + colorAt(-along)) * .5, .7 * smoothstep(.04, .16, contrast));
      }
  }
