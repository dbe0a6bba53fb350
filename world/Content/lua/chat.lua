-- What players say to each other.

local screen = require("screen")
local server = require("server")
local emoji = require("emoji")

local chat = {}

-- All who play on this server read it.
local world_channel = 2

local kept = 100

-- Chinese characters in a line of a cell. There are cells for one, two and four lines.
local line_width = 23

local lines = {}

local page, add

-- "[微笑]" becomes the picture.
local function with_pictures(words)
  return (words:gsub("%[([^%[%]#]+)%]", function(word)
    for _, one in ipairs(emoji) do
      if one.word == word then return string.format("[%03d#01#%s]", 7 + #one.tag, one.tag) end
    end
  end))
end

local function kind_of(words)
  local width = 0
  -- Of a link, only its name is seen.
  local seen = words:gsub("%[%d+#%-%d+#([^#%]]*)#[^%]]*%]", "%1")
  for _, code in utf8.codes(seen) do width = width + (code < 0x2000 and 0.6 or 1) end
  return width <= line_width and 1 or width <= 2 * line_width and 2 or 3
end

local function show(line)
  local words = line.content.text
  add(kind_of(words), { nick = line.sender.nick, time = os.date("%H:%M", line.sendTime), words = with_pictures(words) })
end

function chat.say(words)
  server.send("ChannelChatReq", { channelType = world_channel, content = { text = words } })
end

-- A link to put into a message. `target` is what a tap on it leads to.
function chat.link(name, target)
  local rest = "#-1#" .. name .. "#" .. target
  return string.format("[%03d%s]", 3 + utf8.len(rest), rest)
end

local function say()
  local words = page:input("input")
  if words ~= "" then chat.say(words) end
  page:text("input", "")
end

function chat.open()
  screen.open("chat_view", function(self)
    page, add = self, self:queue("lines")
    for _, line in ipairs(lines) do show(line) end
    self.panel:GetInputfieldViewByID("input"):SetMaxLength(60)
    for i, one in ipairs(emoji) do
      self:image("emoji_" .. i, one.picture)
      self:tap("emoji_" .. i, function() self:text("input", self:input("input") .. "[" .. one.word .. "]") end)
    end
    self:tap("say", say)
    self:tap("close", function() self:close() end)
  end)
end

-- To be called each time the scripts begin anew.
function chat.listen()
  lines = {}
  server.on("ChannelChatMsgRsp", function(news)
    if news.channelType ~= world_channel then return end
    for _, line in ipairs(news.msgList) do
      lines[#lines + 1] = line
      if #lines > kept then table.remove(lines, 1) end
      if page and page:is_open() then show(line) end
    end
  end)
end

return chat
