-- The leaderboards.

local careers = require("config/careers")
local plain = require("core/plain")
local server = require("core/server")
local tr = require("core/tr")
local screen = require("ui/screen")

local ranking = {}

-- Indexed by the server's rankType.
local rank_types = {
  { button = "kind_level", name = "ranking.level", value = function(member) return tr("role.level", member.level) end },
  { button = "kind_power", name = "ranking.power", value = function(member) return tostring(member.ce) end },
}

local page, set_entries, rank_type

local function cell_entry(index, member)
  local top_three = index <= 3
  return {
    medal = top_three,
    rank = top_three and "<color=#f4ecdb>" .. index .. "</color>" or index,
    nick = plain(member.nick),
    about = tr(careers.of(member.roleType).name),
    value = rank_types[rank_type].value(member),
  }
end

local function select_rank_type(new_type)
  rank_type = new_type
  for i, entry in ipairs(rank_types) do page:set_selected(entry.button, i == rank_type) end
  server.send("GetRankReq", { rankType = rank_type })
end

function ranking.open()
  screen.open("ranking_view", function(self)
    page = self
    set_entries = self:list("rows", "ranking_cell")
    for i, entry in ipairs(rank_types) do
      self:set_text(entry.button, tr(entry.name))
      self:on_tap(entry.button, function() select_rank_type(i) end)
    end
    self:close_on_tap("close")
    select_rank_type(1)
  end)
end

function ranking.register_handlers()
  server.on("GetRankRsp", function(response)
    if not screen.is_open(page) or response.rankType ~= rank_type then return end
    local entries = {}
    for i, member in ipairs(response.mList) do entries[i] = cell_entry(i, member) end
    set_entries(entries, true)
  end)
end

return ranking
