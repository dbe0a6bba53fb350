-- Character classes by server id. `glyph` (on the seal), `name` and `about` are text keys, and `story` is shown when the class
-- is picked. A class has one figure, which decides the sex.
return {
  { glyph = "career.swordsman_seal", name = "career.swordsman", about = "career.swordsman_about", sex = 1, story = 11 },
  { glyph = "career.caster_seal", name = "career.caster", about = "career.caster_about", sex = 2, story = 12 },
}
