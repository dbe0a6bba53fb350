-- Items by server id. `name` and `about` are text keys. `model` is the prop or part that an actor shows for the item, and
-- `off_hand` the prop in its other hand. The constant 43000 sorts the types into bags.

-- The framework knows 6 as the type of weapons.
local weapon, robe, head, ornament, consumable = 6, 2, 3, 4, 10

local function item(item_type, quality, sprite, name, about, model)
  return { type = item_type, quality = quality, sprite = "rtex_item/" .. sprite, name = name, about = about, model = model }
end

-- Part of a figure's look only: it is never in a bag.
local function look(item_type, model, off_hand) return { type = item_type, quality = 1, model = model, off_hand = off_hand } end

return {
  [1001] = item(weapon, 5, "sword", "item.sword", "item.sword_about", "sword_1"),
  [1002] = item(weapon, 4, "bow", "item.bow", "item.bow_about", "bow_1"),
  [1003] = item(ornament, 6, "jade", "item.jade", "item.jade_about"),
  [1004] = look(weapon, "brush_1"),
  [1005] = look(weapon, "fan_1"),
  [1006] = look(weapon, "dagger_1", "dagger_1"),
  [1007] = look(weapon, "staff_1"),

  [2001] = item(consumable, 2, "pills", "item.pills", "item.pills_about"),
  [2002] = item(consumable, 1, "tea", "item.tea", "item.tea_about"),
  [2003] = item(consumable, 3, "peach", "item.peach", "item.peach_about"),
  [3001] = item(consumable, 3, "chest", "item.chest", "item.chest_about"),
  [3002] = item(consumable, 2, "scroll", "item.scroll", "item.scroll_about"),
  [3003] = item(consumable, 2, "herb", "item.herb", "item.herb_about"),
  [3004] = item(consumable, 1, "pelt", "item.pelt", "item.pelt_about"),
  [3005] = item(consumable, 2, "tusk", "item.tusk", "item.tusk_about"),

  [4001] = look(robe, "person_sword0"),  [4101] = look(head, "person_sword1"),
  [4002] = look(robe, "person_caster0"), [4102] = look(head, "person_caster1"),
  [4003] = look(robe, "person_woman0"),  [4103] = look(head, "person_woman1"),
  [4004] = look(robe, "person_bandit0"), [4104] = look(head, "person_bandit1"),
  [4005] = look(robe, "person_elder0"),  [4105] = look(head, "person_elder1"),
}
