-- The global functions through which the framework reads texts, config tables and items.

local items = require("config/items")
local tables = require("config/tables")
local language = require("core/language")

local text_table = 1

local function field(name, value)
  local record = StaticModuleFunc.CreateTableDataReq()
  if type(value) == "string" then record:SetStringData(name, value)
  elseif math.type(value) == "float" then record:SetFloatData(name, value)
  else record:SetUIntData(name, value) end
  return record
end

-- Returns the fields of a row, or none if there is no such row. The text table returns a string instead.
function CommonGetExlData(number, id)
  if number == text_table then return language.find(id) or "" end
  local row = tables[number] and tables[number][id]
  if not row then return {} end
  local fields = { field("id", id) }
  for name, value in pairs(row) do fields[#fields + 1] = field(name, value) end
  return fields
end

local function matches(row, wanted)
  for name, value in pairs(wanted) do
    if tostring(row[name]) ~= value then return false end
  end
  return true
end

-- Finds a row whose named fields have the given values, and returns its other fields.
function CommonGetExlDataByField(number, names, values)
  local wanted, fields = {}, {}
  for i = 1, #names do wanted[names[i]] = values[i] end
  for _, row in pairs(tables[number] or {}) do
    if matches(row, wanted) then
      for name, value in pairs(row) do
        if not wanted[name] then fields[#fields + 1] = field(name, value) end
      end
      break
    end
  end
  return fields
end

-- The framework takes every item property as a string; "" means none.
local function item_getter(read)
  return function(id) return tostring(items[id] and read(items[id]) or "") end
end

GetExlItemName = item_getter(function(item) return language.find(item.name) end)
GetExlItemModel = item_getter(function(item) return item.model end)
GetExlItemModel2 = item_getter(function(item) return item.off_hand end)
GetExlItemQua = item_getter(function(item) return item.quality end)
GetExlItemType = item_getter(function(item) return item.type end)
GetExlItemFx1 = item_getter(function(item) return item.quality >= 3 and "fx_drop_rare" or "fx_drop" end)
