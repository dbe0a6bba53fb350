-- Character classes by server id. `glyph` (on the seal), `name` and `about` are text keys, and `story` is shown when the class
-- is picked. A class has one figure, which decides the sex. `skills` fill the skill bar, the basic attack first.

local function skill(id, icon) return { id = id, icon = "tex_fight/" .. icon } end

local careers = {
  {
    glyph = "career.swordsman_seal", name = "career.swordsman", about = "career.swordsman_about", sex = 1, story = 11,
    portrait = 5001,
    skills = { skill(1001, "cut"), skill(1004, "whirl"), skill(1006, "thrust"), skill(1002, "leap"), skill(1003, "breath") },
  },
  {
    glyph = "career.caster_seal", name = "career.caster", about = "career.caster_about", sex = 2, story = 12,
    portrait = 5002,
    skills = {
      skill(2001, "bolt"), skill(2004, "fire_ring"), skill(2006, "fire_fall"), skill(2002, "fire_step"), skill(2003, "lotus"),
    },
  },
}

-- An id that only a newer server knows is shown as the first class.
function careers.of(id) return careers[id] or careers[1] end

return careers
