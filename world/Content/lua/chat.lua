-- World chat.

local screen = require("screen")
local tr = require("tr")
local language = require("language")
local server = require("server")
local emoji = require("emoji")
local icon_bar = require("icon_bar")

local chat = {}

-- The channel that reaches every player on this server.
local world_channel = 2

local max_history = 100

-- Chinese characters per line. There are cell types for one, two and four lines.
local line_width = 23

local history = {}

local page, append_entry

-- Replaces names such as "[smile]" with emoji markup.
local function expand_emoji(text)
  return (text:gsub("%[([^%[%]#]+)%]", function(word)
    for _, entry in ipairs(emoji) do
      if language.matches(entry.word, word) then return string.format("[%03d#01#%s]", 7 + #entry.tag, entry.tag) end
    end
  end))
end

local function cell_type_for(text)
  local width = 0
  -- Only the label of a link is visible.
  local visible = text:gsub("%[%d+#%-%d+#([^#%]]*)#[^%]]*%]", "%1")
  for _, code in utf8.codes(visible) do width = width + (code < 0x2000 and 0.65 or 1) end
  return width <= line_width and 1 or width <= 2 * line_width and 2 or 3
end

local function append_line(line)
  local text = line.content.text
  local entry = { nick = line.sender.nick, time = os.date("%H:%M", line.sendTime), words = expand_emoji(text) }
  append_entry(cell_type_for(text), entry)
end

function chat.send(text)
  server.send("ChannelChatReq", { channelType = world_channel, content = { text = text } })
end

-- Returns the markup for a link. `target` is passed to the link handler when the link is tapped.
function chat.link(name, target)
  local rest = "#-1#" .. name .. "#" .. target
  return string.format("[%03d%s]", 3 + utf8.len(rest), rest)
end

local function send_input()
  local text = page:get_input("input")
  if text ~= "" then chat.send(text) end
  page:set_text("input", "")
end

function chat.open()
  screen.open("chat_view", function(self)
    page, append_entry = self, self:queue("lines")
    for _, line in ipairs(history) do append_line(line) end
    self.panel:GetInputfieldViewByID("input"):SetMaxLength(60)
    for i, entry in ipairs(emoji) do
      self:set_image("emoji_" .. i, entry.sprite)
      self:on_tap("emoji_" .. i, function() self:set_text("input", self:get_input("input") .. "[" .. tr(entry.word) .. "]") end)
    end
    self:on_tap("say", send_input)
    self:on_enter("input", function()
      send_input()
      self:focus("input")
    end)
    self:on_tap("close", function() self:close() end)
  end)
end

-- Called at start-up and after each return to the login screen.
function chat.register_handlers()
  history = {}
  server.on("ChannelChatMsgRsp", function(response)
    if response.channelType ~= world_channel then return end
    for _, line in ipairs(response.msgList) do
      history[#history + 1] = line
      if #history > max_history then table.remove(history, 1) end
      if page and page:is_open() then append_line(line) else icon_bar.add_news("chat") end
    end
  end)
end

return chat
