-- Connects the framework's icon bar to the modules that its icons open. The icons are the rows of exlfile/mainiconecont.

local bus = require("core/bus")

local icon_bar = {}

-- By function id. Each module is in the folder "pages" and has a function `open`.
local modules = {
  [1] = "bag",
  [2] = "wardrobe",
  [3] = "big_map",
  [4] = "ranking",
  [5] = "chat",
  [6] = "settings",
  [7] = "gift",
}

-- The function ids by module name.
icon_bar.ids = {}
for id, name in pairs(modules) do icon_bar.ids[name] = id end

local first_opened, opened, closed, icon_clicked, check_icon = 76, 77, 78, 100, 124

-- The largest number that fits on a red dot.
local max_shown_count = 99

-- By function id: what has happened since the icon was last clicked.
local news = {}

-- Shows or hides a red dot without a number.
function icon_bar.set_dot(name, is_shown) MainIconManager.Instance:SetFuncRedCount(icon_bar.ids[name], is_shown and 1 or 0, 0) end

local function show_news(id) MainIconManager.Instance:SetFuncRedCount(id, news[id], math.min(news[id], max_shown_count)) end

-- Adds one to the number on the icon's red dot. A click on the icon clears it.
function icon_bar.add_news(name)
  local id = icon_bar.ids[name]
  news[id] = (news[id] or 0) + 1
  -- The folded bar's red dot stands for those of all icons, even of functions that aren't open yet.
  if FuncManager.Instance:IsOpened(id) then show_news(id) end
end

local function check(id) bus.post_message(check_icon, id) end

function icon_bar.attach() bus.post_command("MAINICON_INIT_FISHION") end

function icon_bar.register_handlers()
  news = {}
  bus.on_message(opened, check)
  bus.on_message(closed, check)
  bus.on_command("SYSTEM_FUNC_INIT_MSG", function()
    for id in pairs(modules) do check(id) end
  end)
  bus.on_message(first_opened, function(id)
    if news[id] then show_news(id)
    elseif modules[id] then icon_bar.set_dot(modules[id], true) end
  end)
  bus.on_message(icon_clicked, function(id)
    news[id] = nil
    icon_bar.set_dot(modules[id], false)
    require("pages/" .. modules[id]).open()
  end)
end

return icon_bar
