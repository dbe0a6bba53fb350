// Painted cards: leaves, grass, paving, mist. The vertex layout is described in the packer's Scenery/CardMesh.cs.
properties
  _MainTex  texture  white   // premultiplied

include shader/ink

pass
  queue  transparent
  blend  premultiplied
  cull   off
  write  off

vertex
  // The opacity at a point of a crown. Foliage between the camera and the player fades, so that no tree hides the player.
  float seeThrough(vec3 anchor)
  {
      vec2 sight = inkSight(anchor);
      // Shrubs, grass and paving are lower than the chest and stay opaque.
      float height = anchor.y - _CharacterPos.y - 1;
      return 1 - .8 * smoothstep(2.3, 1.3, sight.x) * smoothstep(0, .8, sight.y) * smoothstep(-.2, .3, height);
  }

  void main()
  {
      vec3 anchor = (localToWorld * vec4(vertexPosition - vec3(vertexUv2, 0), 1)).xyz;
      float scale = length(localToWorld[0].xyz);
      vec2 offset = vertexUv2 * scale;

      // Gusts travel across the land; each card also flutters by itself.
      float gust = sin(time * 1.3 - anchor.x * .45 - anchor.z * .2);
      float flutter = sin(time * 2.9 + dot(anchor, vec3(5.1, 3.7, 4.3)));
      offset += vec2(offset.y, -offset.x * .4) * vertexNormal.x * (.7 * gust + .3 * flutter);

      worldPosition = anchor + vec3(offset, 0) * mat3(worldToCamera);
      vec3 pull = normalize(cameraPosition - worldPosition) * vertexNormal.z * scale;
      gl_Position = worldToClip * vec4(worldPosition + pull, 1);
      uv = vertexUv;
      tint = vec4(vertexColor.rgb, vertexColor.a * seeThrough(anchor));
      inkHaze = inkHazeAt(worldPosition, vertexNormal.y);
  }

fragment
  void main()
  {
      // The bias keeps needles and petals crisp.
      vec4 painted = texture(_MainTex, uv, -.4);
      if (painted.a < .01) discard;
      result = inkFogged(vec4(painted.rgb * tint.rgb, painted.a)) * tint.a;
  }
