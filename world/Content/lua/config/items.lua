-- Items by server id. `name` and `about` are text keys. `model` is the prop or part that an actor shows for the item, and
-- `off_hand` the prop in its other hand. The constant 43000 sorts the types into bags. Whatever can be worn is defined in
-- looks/items.looks, and added at the end.

-- The framework knows 6 as the type of weapons.
local weapon, ornament, consumable = 6, 4, 10

local function item(item_type, quality, sprite, name, about)
  return { type = item_type, quality = quality, sprite = "rtex_item/" .. sprite, name = name, about = about }
end

local items = {
  [2001] = item(consumable, 2, "pills", "item.pills", "item.pills_about"),
  [2002] = item(consumable, 1, "tea", "item.tea", "item.tea_about"),
  [2003] = item(consumable, 3, "peach", "item.peach", "item.peach_about"),
  [3001] = item(consumable, 3, "chest", "item.chest", "item.chest_about"),
  [3002] = item(consumable, 2, "scroll", "item.scroll", "item.scroll_about"),
  [3003] = item(consumable, 2, "herb", "item.herb", "item.herb_about"),
  [3004] = item(consumable, 1, "pelt", "item.pelt", "item.pelt_about"),
  [3005] = item(consumable, 2, "tusk", "item.tusk", "item.tusk_about"),
}

local look_data = require("look_data")
for _, look in ipairs(look_data.items) do
  local name = "item." .. look.key
  local row = item(look.slot == "weapon" and weapon or ornament, look.quality, look.key, name, name .. "_about")
  row.id, row.slot, row.values = look.id, look.slot, look.values
  items[look.id] = row
end

-- Most models are only a part of a figure's look, and never in a bag.
for _, model in ipairs(look_data.models) do
  local row = items[model.id] or { type = ornament, quality = 1 }
  row.model, row.off_hand = model.model, model.offHand
  items[model.id] = row
end

return items
