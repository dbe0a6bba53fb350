-- Character classes by server id: the text keys of the glyph on the class seal and of the name.
return {
  { glyph = "career.swordsman_seal", name = "career.swordsman" },
  { glyph = "career.caster_seal", name = "career.caster" },
}
