-- Screens: a panel, and what happens on it.
--
--   local screen = require("screen")
--
--   screen.open("bag_view", function(self)
--     self:text("title", "背包")
--     self:tap("close", function() self:close() end)
--   end)
--
-- The last one that was opened lies on top and takes the taps.

local screen = {}
screen.__index = screen

-- From the lowest to the topmost.
local opened = {}

-- Each screen's taps come before those of the screens below it. The levels above 100 belong to the world.
local function level_of(depth) return 101 - 20 * math.min(depth, 5) end

-- Opens a panel on top of the others. It is filled before anyone sees it.
function screen.open(name, fill)
  local self = setmetatable({ name = name, depth = #opened + 1 }, screen)
  opened[self.depth] = self
  if self.depth > 1 then BlackImgManager.Instance:ShowBlackImg(10 * self.depth - 1, "") end
  StaticModuleFunc.LoadCompInstance(name, function(_, panel)
    if self.closed then return StaticModuleFunc.RecycleCompInstance(panel) end
    self.panel = panel
    panel:SetCanvasSortingOrder(10 * self.depth)
    fill(self)
    panel:Show()
  end)
  return self
end

-- Opens a panel in place of all others.
function screen.go(name, fill)
  screen.close_all()
  return screen.open(name, fill)
end

function screen.close_all()
  for i = #opened, 1, -1 do opened[i]:close() end
end

-- Closes it and all that lies on it.
function screen:close()
  for i = #opened, self.depth, -1 do
    local one = table.remove(opened)
    one.closed = true
    if one.depth > 1 then BlackImgManager.Instance:HideBlackImg() end
    if one.panel then StaticModuleFunc.RecycleCompInstance(one.panel) end
    if one.on_close then one.on_close() end
  end
end

-- Whether it is still there. Answers of the server may come too late.
function screen:is_open() return self.panel ~= nil and not self.closed end

-- Calls back when a finger has tapped the element.
function screen:tap(id, call)
  self.panel:RegistButtonTrigger(id, level_of(self.depth), nil, nil, function() call() end)
end

-- The words of a text, a button or an input field.
function screen:text(id, words)
  local panel = self.panel
  local button, field = panel:GetButtonViewByID(id), panel:GetInputfieldViewByID(id)
  if button then button:SetText(words)
  elseif field then field:SetText(words)
  else panel:SetTextByID(id, words) end
end

-- What a person has written into an input field, without blanks around it.
function screen:input(id)
  return self.panel:GetInputfieldViewByID(id):GetInputTextContent():match("^%s*(.-)%s*$")
end

function screen:image(id, picture) self.panel:SetImageSpriteByID(id, picture) end

function screen:show(id, shown) self.panel:SetIDActive(id, shown ~= false) end

-- Marks one of several buttons, "name_1" to "name_<count>", as the chosen one.
function screen:choose(name, chosen, count)
  for i = 1, count do self.panel:GetButtonViewByID(name .. "_" .. i):SetButtonStatus(i == chosen and 1 or 0) end
end

-- What an entry of a list says of the elements of its cell: words or pictures, whether they are seen, or the numbers of an item.
--   { nick = "云清歌", medal = false, item = { 1001, 3 } }
local function requests(entry)
  local list = {}
  local function add(setter, id, value)
    local request = StaticModuleFunc.CreateDDataUpdateReq()
    request[setter](request, id, value)
    list[#list + 1] = request
  end
  for id, value in pairs(entry) do
    if type(value) == "boolean" then add("SetChangeActiveReq", id, value)
    elseif type(value) ~= "table" then add("SetChangeContentReq", id, tostring(value))
    else
      -- The entry may have had no item before.
      add("SetChangeActiveReq", id, true)
      add("SetChangePropReq", id, value)
    end
  end
  return list
end

-- Messages by which texts learn of fingers, and tell of a tap on one of their links.
local text_pressed, text_released, link_tapped = 68, 69, 70

-- Lists and queues move with the finger, and hear of taps on the same level.
local function let_move(self, id, view)
  local bus = NotificationManager.Instance
  local function press(_, at)
    bus:PostMessage(text_pressed, { at })
    view:StartMoveContent(at)
  end
  local function release(_, at)
    -- Cells lie at the order that their panel's description says: none.
    bus:PostMessage(text_released, { at, 0 })
    view:EndMoveContent(at)
  end
  self.panel:RegistButtonTrigger(id, level_of(self.depth), press, function(_, at) view:MoveContent(at) end, release)
end

-- Calls back with what stands behind a link that was tapped, such as 42 for [014#-1#Shop#42].
function screen.on_link(call)
  NotificationManager.Instance:AddMessage(link_tapped, function(_, link) call(link._Arg) end)
end

-- A list of any length, whose entries all have the same kind of cell. `tapped(index)` is optional. Returns a function that
-- shows other entries in it.
function screen:list(id, cell, tapped)
  local view, count = self.panel:GetDynamicListViewByID(id), 0
  view:SetDynamicStyle(cell, level_of(self.depth))
  view:InitDynamicContent(function(index) if tapped then tapped(index + 1) end end)
  let_move(self, id, view)
  return function(entries, from_start)
    if from_start or #entries < count then
      view:ClearData(from_start == true)
      count = 0
    end
    for i, entry in ipairs(entries) do
      if i <= count then view:ChangeDynamicContent(i - 1, requests(entry)) else view:AddDynamicContent(requests(entry)) end
    end
    count = #entries
  end
end

-- Entries of several kinds, of which the last ones are seen. Returns a function that adds one; kinds count from 1.
function screen:queue(id)
  local view = self.panel:GetDQueueViewByID(id)
  view:InitDynamicContent(level_of(self.depth), function() end)
  let_move(self, id, view)
  return function(kind, entry)
    local follows = view:IsOnBottom()
    view:EnqueueData(kind - 1, requests(entry))
    if follows then view:SetLastestToBottom(false) end
  end
end

-- The painted landscape behind a page. It keeps its shape on any screen: what doesn't fit is cut off.
function screen:landscape()
  local width, height, swordsman = 720, 1280, 0.38
  local view = self.panel:GetViewByID("landscape")
  local whole = view:GetSize()
  local scale = math.max(whole.x / width, whole.y / height)
  local spare = height * scale - whole.y
  view:SetSize({ x = width * scale - whole.x, y = spare })
  -- He stays in sight.
  local up = math.min((0.5 - swordsman) * height * scale, spare / 2)
  view:SetPosition(whole.x / 2, whole.y / 2 + up, false, true)
end

return screen
