-- Character classes by server id: the glyph shown on the class seal, and the display name.
return {
  { glyph = "剑", name = "剑客" },
  { glyph = "术", name = "术士" },
  { glyph = "弓", name = "游侠" },
  { glyph = "医", name = "医师" },
}
