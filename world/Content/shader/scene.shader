// Rocks, trunks and buildings: a wash in three steps of light, ink strokes, and an outline.
// The packer writes the kind of surface and the position on a box's face into uv2 (Scenery/Surface.cs).
properties
  _MainTex  texture  white   // tiles, rock, bark, masonry: .75 is neutral, lighter and darker shift the light, 0 is ink

include shader/ink

keywords SEE_THROUGH       // on while something may stand between the camera and the player

pass

shared
  flat varying vec4 channel; // selects the texture's channel
  flat varying vec2 kind;    // x: how flat the shading is; y: 1 on water
  varying vec2 face;         // -1 to 1 across a box's face

vertex
  void main()
  {
      inkVertex();
      vec2 code = round(vertexUv2 / 4);
      float water = step(4.5, code.x);
      channel = max(vec4(0), 1 - abs(mix(code.x, 3, water) - vec4(1, 2, 3, 4)));
      face = vertexUv2 - code * 4;
      kind = vec2(code.y + .45 * channel.y, water);
      uv = mix(uv, uv * vec2(.5, .35) - vec2(0, time * .45), water);
  }

fragment
  void main()
  {
      float painted = .75 + dot(texture(_MainTex, uv) - .75, channel);
      float stroke = band(.25, -.5, painted);

      // Vertex normals are smooth everywhere, for the outline; boxes and rocks need their faces' own.
      vec3 facet = normalize(cross(dFdx(worldPosition), dFdy(worldPosition)));
      vec3 normal = normalize(mix(worldNormal, facet * sign(dot(facet, worldNormal)), kind.x));
      float light = dot(normal, inkLight()) + (max(painted, .5) - .75) * 1.6 + kind.y;
      vec3 color = tint.rgb * mix(SHADE, vec3(1), .75 * band(.15, .05, light) + .25 * band(.36, .05, light));
      color *= .7 + .4 * max(painted, .5);

      vec2 pixelsToEdge = (1 - abs(face)) / (fwidth(face) + 1e-5);
      float edge = clamp(1.3 - min(pixelsToEdge.x, pixelsToEdge.y), 0, 1);
      result = inkFinish(mix(color, mix(INK, vec3(1, 1, .98), kind.y), max(stroke * mix(.8, 1, kind.y), edge * .6)));
      cutWindow(.4);
  }

pass
  cull front

vertex
  void main() { inkHull(); }

fragment
  void main()
  {
      result = tint;
      // Through the window, one would see the hulls of the walls behind it.
      cutWindow(-.1);
  }
