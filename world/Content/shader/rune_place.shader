// A rune slot, faded when empty.
like Interface

properties
  _Float0  float  0      // 8 empty

fragment
  void main()
  {
      result = texture(_MainTex, uv) * tint;
      if (_Float0 > 7.5) result.a *= 0.4;
      if (result.a < 0.001) discard;
  }
