// The ring under the current target. The texture's brightness goes from ink to the colour of the target's kind.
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

fragment
  void main()
  {
      vec4 stroke = texture(_MainTex, uv);
      vec4 color = _Type < .5 ? _NpcColor : _Type < 1.5 ? _PlayerColor : _MonsterColor;
      result = vec4(mix(_InkColor, color, stroke.r).rgb, stroke.a) * _MainColor;
  }
