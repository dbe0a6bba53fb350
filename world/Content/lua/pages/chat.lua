-- World chat.

local emoji = require("config/emoji")
local language = require("core/language")
local plain = require("core/plain")
local server = require("core/server")
local tr = require("core/tr")
local icon_bar = require("home/icon_bar")
local voice = require("pages/voice")
local screen = require("ui/screen")

local chat = {}

-- The channel that reaches every player on this server.
local world_channel = 2

local max_history = 100

-- Drops longer names and texts, so that no server or player can fill the memory. The sample server allows 200 characters.
local max_bytes = 2000

-- Chinese characters per line. There are cell types for one, two and four lines.
local line_width = 23

local history = {}

-- The history arrives before the first map. Neither its lines nor the player's own are news.
local own_id, has_entered

local voice_cell = 4

-- What the player has typed but not sent. Dialogues and other events close the page.
local draft = ""

-- `shown` has the lines of the open page, in the order of its queue.
local page, shown, append_entry, change_entry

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

local function is_voice(line) return line.content.voiceGuid ~= "" end

local function entry_for(line)
  local content, entry = line.content, { nick = line.nick, time = os.date("%H:%M", line.sendTime) }
  if is_voice(line) then
    local is_playing = voice.playing() == content
    entry.length, entry.waves, entry.stop = tr("voice.seconds", content.voiceDura), not is_playing, is_playing
    entry.hint = tr(is_playing and "voice.playing" or "voice.listen")
  else
    entry.words = expand_emoji(content.text)
  end
  return entry
end

local function append_line(line)
  shown[#shown + 1] = line
  append_entry(is_voice(line) and voice_cell or cell_type_for(line.content.text), entry_for(line))
end

local function send_content(content) server.send("ChannelChatReq", { channelType = world_channel, content = content }) end

function chat.send(text) send_content({ text = text }) end

-- Returns the markup for a link. `target` is passed to the link handler when the link is tapped.
function chat.link(name, target)
  local rest = "#-1#" .. name .. "#" .. target
  return string.format("[%03d%s]", 3 + utf8.len(rest), rest)
end

local function send_input()
  local text = page:get_input("input")
  if text ~= "" then chat.send(text) end
  page:set_text("input", "")
  page:focus("input")
end

local function send_recording()
  voice.stop_recording(function(frames) send_content({ voiceData = frames }) end)
end

local function setup_voice(self)
  local show_recording = screen.on_change(function(seconds)
    self:set_visible("recording", seconds ~= nil)
    self:set_text("speak", tr(seconds and "voice.release" or "voice.hold"))
    if seconds then self:set_text("elapsed", tr("voice.seconds", seconds)) end
  end)
  local show_playing = screen.on_change(function()
    for i, line in ipairs(shown) do
      if is_voice(line) then change_entry(i, entry_for(line)) end
    end
  end)
  self:on_hold("speak", voice.start_recording, send_recording, voice.stop_recording)
  self:each_frame(function(now)
    voice.update(now)
    local seconds = voice.recorded_time()
    if seconds and seconds >= voice.max_seconds then send_recording() end
    show_recording(seconds and math.floor(seconds))
    show_playing(voice.playing())
  end)
  self.on_close = function()
    voice.stop_recording()
    voice.stop_playing()
  end
end

local function on_line_tap(index)
  if is_voice(shown[index]) then voice.toggle(shown[index].content) end
end

function chat.open()
  screen.open("chat_view", function(self)
    page, shown, append_entry, change_entry = self, {}, self:queue("lines", on_line_tap)
    for _, line in ipairs(history) do append_line(line) end
    setup_voice(self)
    self:element("Inputfield", "input"):SetMaxLength(60)
    for i, entry in ipairs(emoji) do
      self:set_image("emoji_" .. i, entry.sprite)
      self:on_tap("emoji_" .. i, function()
        self:set_text("input", self:get_input("input") .. "[" .. tr(entry.word) .. "]")
        self:focus("input")
      end)
    end
    self:on_tap("say", send_input)
    self:on_enter("input", send_input)
    self:close_on_tap("close")
    self:set_text("input", draft)
    self:focus("input")
    self:each_frame(function() draft = self:get_input("input") end)
  end)
end

-- Keeps only what the page shows of a message, whose other fields may have any size.
local function add_line(message)
  local sender, content = message.sender, message.content
  if not (sender and content) then return print("Ignored a chat line without a sender or content.") end
  if #sender.nick + #content.text + #content.voiceGuid > max_bytes then return print("Ignored a chat line that is too long.") end
  local line = {
    nick = plain(sender.nick),
    sendTime = message.sendTime,
    content = { text = plain(content.text), voiceGuid = content.voiceGuid, voiceDura = content.voiceDura },
  }
  history[#history + 1] = line
  if #history > max_history then table.remove(history, 1) end
  if screen.is_open(page) then append_line(line)
  elseif has_entered and sender.playerId ~= own_id then icon_bar.add_news("chat") end
end

function chat.register_handlers()
  history, has_entered, draft = {}, false, ""
  server.on("RoleInitRsp", function(role) own_id = role.id end)
  server.on("WaitForStartRsp", function() has_entered = true end)
  voice.register_handlers()
  server.on("ChannelChatMsgRsp", function(response)
    if response.channelType ~= world_channel then return end
    for _, message in ipairs(response.msgList) do add_line(message) end
  end)
end

return chat
