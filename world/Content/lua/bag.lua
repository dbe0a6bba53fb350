-- What the player owns.

local screen = require("screen")
local server = require("server")
local items = require("items")
local chat = require("chat")

local bag = {}

local coin = 1

-- What lies in the bag, by slots; the number of slots; the coins.
local slots, size, coins = {}, 0, 0

local page, fill

-- What a cell shows of an item: the picture, the quality, and 18 more numbers that plain things don't need.
local function describe(item)
  if not item then return { item = false, count = "" } end
  local props = { item.itemId, items[item.itemId].quality }
  for i = 3, 20 do props[i] = 0 end
  return { item = props, count = item.itemNum > 1 and item.itemNum or "" }
end

local function show()
  if not (page and page:is_open()) then return end
  page:text("coins", tostring(coins))
  local entries = {}
  for slot = 1, size do entries[slot] = describe(slots[slot]) end
  fill(entries)
end

local function find(uid)
  for slot, item in pairs(slots) do
    if item.uid == uid then return slot end
  end
end

local function put(list)
  -- A change may move things, so all leave their old slots first.
  for _, item in ipairs(list) do
    local before = find(item.uid)
    if before then slots[before] = nil end
  end
  for _, item in ipairs(list) do slots[item.slot] = item end
  show()
end

local function take_assets(message)
  for _, asset in ipairs(message.assets) do
    if asset.assetId == coin then coins = asset.assetNum end
  end
  show()
end

-- The dialog about an item. Without one it tells of the kind, as for a link to what somebody else has.
local function open_item(id, item)
  local kind = items[id]
  if not kind then return end
  screen.open("item_view", function(self)
    self:image("picture", kind.picture)
    self:text("name", kind.name)
    self:text("about", kind.about)
    self:text("count", item and "数量 " .. item.itemNum or "")
    local function offer(button, act)
      self:show(button, item ~= nil)
      self:tap(button, function()
        act()
        self:close()
      end)
    end
    offer("use", function() server.send("UseItemReq", { itemUid = item.uid, itemNum = 1 }) end)
    offer("sell", function() server.send("SellItemReq", { itemUid = item.uid, itemNum = item.itemNum }) end)
    offer("boast", function() chat.say("看看我的" .. chat.link(kind.name, id)) end)
    self:tap("close", function() self:close() end)
  end)
end

function bag.open()
  page = screen.open("bag_view", function(self)
    page = self
    fill = self:list("slots", "bag_cell", function(slot)
      if slots[slot] then open_item(slots[slot].itemId, slots[slot]) end
    end)
    self:tap("sort", function() server.send("SortBagReq") end)
    self:tap("more", function() server.send("OpenBagSlotReq", { num = 5 }) end)
    self:tap("close", function() self:close() end)
    show()
  end)
end

-- To be called each time the scripts begin anew.
function bag.listen()
  server.on("BagInitRsp", function(all)
    slots, size = {}, all.openSlotNum
    put(all.packItemList)
  end)
  server.on("CreatePackItemRsp", function(made) put(made.packItemList) end)
  server.on("UpdatePackItemRsp", function(changed) put(changed.packItemList) end)
  server.on("DestroyPackItemRsp", function(gone)
    for _, uid in ipairs(gone.uidList) do
      local slot = find(uid)
      if slot then slots[slot] = nil end
    end
    show()
  end)
  server.on("OpenBagSlotRsp", function(answer)
    size = answer.openSlotNum
    show()
  end)
  server.on("AssetInitRsp", take_assets)
  server.on("UpdateAssetRsp", take_assets)
end

-- Once for all: this isn't forgotten on the way back to the login.
screen.on_link(function(target) open_item(tonumber(target)) end)

return bag
