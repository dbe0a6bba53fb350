-- The inventory.

local items = require("config/items")
local read_table = require("core/read_table")
local server = require("core/server")
local tr = require("core/tr")
local icon_bar = require("home/icon_bar")
local chat = require("pages/chat")
local looks = require("pages/looks")
local confirm = require("ui/confirm")
local screen = require("ui/screen")
local tip = require("ui/tip")

local bag = {}

local coin_asset_id = 1

-- By how many slots a tap on "Expand" enlarges the bag, as long as it may still grow.
local expansion = 5

-- Far more than a bag has; it keeps a broken count from building millions of cells.
local max_shown_slots = 500

-- Items by slot, the number of unlocked slots, and the coin balance.
local slots, slot_count, coins = {}, 0, 0

-- The rows of itemecont by item id, and the numbers of constecont. The server follows the same tables.
local rules, constants = {}, {}
local slot_price, max_slots = 43010, 43011

-- Looks without a row of their own share this one.
local any_look = 6000

local page, set_entries

-- Sorting merges stacks, which is no gain.
local is_sorting

-- An item cell takes 20 numbers: the item id, the quality, and 18 that are 0 for ordinary items.
local function cell_props(id)
  local props = { id, items[id].quality }
  for i = 3, 20 do props[i] = 0 end
  return props
end

local function cell_entry(item)
  if not item then return { item = false, count = "", worn = false } end
  return { item = cell_props(item.itemId), count = item.itemNum > 1 and item.itemNum or "", worn = looks.is_worn(item.itemId) }
end

local function refresh()
  if not screen.is_open(page) then return end
  page:set_text("coins", tostring(coins))
  local entries = {}
  for slot = 1, math.min(slot_count, max_shown_slots) do entries[slot] = cell_entry(slots[slot]) end
  set_entries(entries)
end

local function find_slot(uid)
  for slot, item in pairs(slots) do
    if item.uid == uid then return slot end
  end
end

-- Returns a stack of this item type, or nil.
function bag.find(id)
  for _, item in pairs(slots) do
    if item.itemId == id then return item end
  end
end

local function update_items(list)
  -- An update may move items, so clear all their old slots first.
  for _, item in ipairs(list) do
    local old_slot = find_slot(item.uid)
    if old_slot then slots[old_slot] = nil end
  end
  for _, item in ipairs(list) do slots[item.slot] = item end
  refresh()
end

local function announce_gains(list)
  for _, item in ipairs(list) do
    local old_slot = find_slot(item.uid)
    local gained = item.itemNum - (old_slot and slots[old_slot].itemNum or 0)
    if gained > 0 then
      ItemAddManager.Instance:Show(cell_props(item.itemId), tr("bag.gained", tr(items[item.itemId].name), gained), "", "")
      if not screen.is_open(page) then icon_bar.add_news(items[item.itemId].slot and "wardrobe" or "bag") end
    end
  end
end

local function on_items_changed(response)
  local list = server.known_items(response.packItemList)
  if not is_sorting then announce_gains(list) end
  update_items(list)
end

local function update_assets(message)
  for _, asset in ipairs(message.assets) do
    if asset.assetId == coin_asset_id then coins = asset.assetNum end
  end
  refresh()
end

local function rule_of(id) return rules[id] or rules[any_look] end

local function sell(item)
  local name, price = tr(items[item.itemId].name), rule_of(item.itemId).goldPrice * item.itemNum
  confirm(tr("bag.sell"), tr("bag.sell_question", name, item.itemNum, price), function()
    server.send("SellItemReq", { itemUid = item.uid, itemNum = item.itemNum })
  end)
end

local function expand()
  local count = math.min(expansion, constants[max_slots] - slot_count)
  if count <= 0 then return tip("bag.largest") end
  local price = count * constants[slot_price]
  if coins < price then return tip("bag.too_dear", count, price) end
  confirm(tr("bag.expand"), tr("bag.expand_question", count, price), function()
    server.send("OpenBagSlotReq", { num = count })
  end)
end

-- Opens the item dialog. `item` is nil for a chat link, which shows only the item type and no actions.
local function open_item(id, item)
  local item_type = items[id]
  if not item_type then return end
  screen.open("item_view", function(self)
    self:set_image("picture", item_type.sprite)
    self:set_text("name", tr(item_type.name))
    self:set_text("about", tr(item_type.about))
    self:set_text("count", item and tr("bag.count", item.itemNum) or "")
    local function add_action(button, action, is_possible)
      self:set_visible(button, item ~= nil and is_possible ~= false)
      self:on_tap(button, function()
        action()
        self:close()
      end)
    end
    self:set_text("use", tr(not item_type.slot and "bag.use" or looks.is_worn(id) and "looks.take_off" or "looks.wear"))
    local has_use = item_type.slot or rule_of(id).useType ~= ""
    add_action("use", function() server.send("UseItemReq", { itemUid = item.uid, itemNum = 1 }) end, has_use)
    add_action("sell", function() sell(item) end)
    add_action("boast", function() chat.send(tr("bag.boast", chat.link(tr(item_type.name), id))) end)
    self:close_on_tap("close")
  end)
end

function bag.open()
  page = screen.open("bag_view", function(self)
    page = self
    set_entries = self:list("slots", "bag_cell", function(slot)
      if slots[slot] then open_item(slots[slot].itemId, slots[slot]) end
    end)
    self:on_tap("sort", function()
      is_sorting = true
      server.send("SortBagReq")
    end)
    self:on_tap("more", expand)
    self:close_on_tap("close")
    refresh()
  end)
end

function bag.register_handlers()
  read_table("ItemECont", function(rows)
    for _, row in ipairs(rows) do rules[row.id] = row end
  end)
  read_table("ConstECont", function(rows)
    for _, row in ipairs(rows) do constants[row.id] = tonumber(row.content) end
  end)
  server.on("BagInitRsp", function(response)
    slots, slot_count, is_sorting = {}, response.openSlotNum, false
    update_items(server.known_items(response.packItemList))
  end)
  server.on("CreatePackItemRsp", on_items_changed)
  server.on("UpdatePackItemRsp", on_items_changed)
  server.on("SortBagRsp", function() is_sorting = false end)
  server.on("DestroyPackItemRsp", function(response)
    for _, uid in ipairs(response.uidList) do
      local slot = find_slot(uid)
      if slot then slots[slot] = nil end
    end
    refresh()
  end)
  server.on("OpenBagSlotRsp", function(response)
    slot_count = response.openSlotNum
    refresh()
    if screen.is_open(page) then page:scroll_to_end("slots") end
  end)
  server.on("UseItemRsp", function(response)
    if response.errCode == 0 then return end
    local player, life = ActorManager.Instance.Player, StaticModuleFunc.GetPlayerActorInfo()
    tip(player and player.IsDead and "bag.too_late" or life and life.HP == life.MaxHP and "bag.unhurt" or "bag.still_working")
  end)
  looks.on_change(refresh)
  server.on("AssetInitRsp", update_assets)
  server.on("UpdateAssetRsp", update_assets)
end

-- Registered only once: link handlers survive a return to the login screen.
screen.on_link(function(target) open_item(tonumber(target)) end)

return bag
