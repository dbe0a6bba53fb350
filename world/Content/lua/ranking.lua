-- Who is ahead.

local screen = require("screen")
local server = require("server")
local careers = require("careers")

local ranking = {}

-- By the numbers that the server gives them.
local kinds = {
  { name = "等级", value = function(member) return member.level .. "级" end },
  { name = "战力", value = function(member) return tostring(member.ce) end },
}

local page, show, kind

local function describe(index, member)
  local first = index <= 3
  return {
    medal = first,
    rank = first and "<color=#f4ecdb>" .. index .. "</color>" or index,
    nick = member.nick,
    about = (careers[member.roleType] or careers[1]).name,
    value = kinds[kind].value(member),
  }
end

local function choose(new)
  kind = new
  page:choose("kind", kind, #kinds)
  server.send("GetRankReq", { rankType = kind })
end

function ranking.open()
  screen.open("ranking_view", function(self)
    page = self
    show = self:list("rows", "ranking_cell")
    for i, one in ipairs(kinds) do
      self:text("kind_" .. i, one.name)
      self:tap("kind_" .. i, function() choose(i) end)
    end
    self:tap("close", function() self:close() end)
    choose(1)
  end)
end

-- To be called each time the scripts begin anew.
function ranking.listen()
  server.on("GetRankRsp", function(answer)
    if not (page and page:is_open()) or answer.rankType ~= kind then return end
    local entries = {}
    for i, member in ipairs(answer.mList) do entries[i] = describe(i, member) end
    show(entries, true)
  end)
end

return ranking
