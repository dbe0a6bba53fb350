// The ring under the current target. The texture's brightness goes from ink to the colour of the target's kind.
include shader/noise

properties
  _MainTex       texture  white
  _MainColor     color    1 1 1 1
  _Type          float    0        // 0 NPC, 1 player, 2 monster
  _NpcColor      color
  _PlayerColor   color
  _MonsterColor  color
  _InkColor      color

pass
  queue  transparent
  blend  alpha
  cull   off
  write  off
  bias   -2 -2

vertex
  void main()
  {
      // The game scales the ring by the target's radius. A few centimetres more keep the stroke readable around a small animal.
      float radius = length(localToWorld[0].xyz);
      vertexPosition.xz *= 1 + mix(.06, .14, vertexUv.y) / max(radius, .3);
      standardVertex();
      // The mesh is flat. Moving it along the line of sight changes only its depth, and keeps it clear of rising ground. The
      // distance grows with the ring, but stays short enough for the target's body to hide the far side.
      gl_Position = worldToClip * vec4(worldPosition + normalize(cameraPosition - worldPosition) * (.1 + .5 * radius), 1);
  }

fragment
  void main()
  {
      vec4 stroke = texture(_MainTex, uv);
      vec4 color = _Type < .5 ? _NpcColor : _Type < 1.5 ? _PlayerColor : _MonsterColor;
      // The ground takes the ink unevenly, so the grain stays in place while the stroke turns.
      float grain = valueNoise(worldPosition.xz * 5) * .6 + valueNoise(worldPosition.xz * 30) * .4;
      // The square root front-loads the game's linear fade-in, so that a tap shows at once.
      float alpha = stroke.a * min(.68 + .5 * grain, 1) * sqrt(_MainColor.a);
      result = vec4(mix(_InkColor, color, stroke.r).rgb * _MainColor.rgb, alpha);
  }
