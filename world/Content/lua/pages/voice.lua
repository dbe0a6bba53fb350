-- Records voice messages, and fetches and plays those of the chat. Other sound is muted meanwhile.

local host = require("core/host")
local server = require("core/server")
local tip = require("ui/tip")

-- The server refuses longer recordings.
local voice = { max_seconds = 30 }

-- A recording is sent as soon as it ends, so one file serves for all.
local own_name = "own"

-- When the running recording began, and the function that receives the finished one.
local record_start, deliver

-- The chat content that the player asked to hear, and when it ends; no end while it is being fetched.
local wanted, play_end

-- Returns the seconds recorded so far, or nil.
function voice.recorded_time() return record_start and FrameCallbacks.Time - record_start end

-- Returns the chat content that is being played, or nil.
function voice.playing() return play_end and wanted end

function voice.stop_playing()
  if play_end then
    SoundHelp.Instance:StopSound()
    StaticModuleFunc.ResumeAllSound()
  end
  wanted, play_end = nil, nil
end

function voice.start_recording()
  voice.stop_playing()
  record_start, deliver = FrameCallbacks.Time, nil
  StaticModuleFunc.PauseAllSound()
  NativeInterfaceHelp.CallNative("StartRecord", own_name)
end

-- `callback` receives the speech frames. Without one, the recording is discarded.
function voice.stop_recording(callback)
  if not record_start then return end
  record_start, deliver = nil, callback
  StaticModuleFunc.ResumeAllSound()
  NativeInterfaceHelp.CallNative("StopRecord", "")
end

local function on_recording(result)
  local callback, files = deliver, SoundMsgManager.Instance
  deliver = nil
  if not result.recorded then
    voice.stop_recording()
    return tip("voice.no_microphone")
  end
  if not callback then return end
  files:PcmToWavFile(result.name)
  local seconds = files:GetFileDura(result.name)
  if seconds < 1 then return tip("voice.too_short") end
  if seconds > voice.max_seconds then return tip("voice.too_long") end
  local frames = files:GetFileData(result.name)
  if frames then callback(frames) else tip("voice.unavailable") end
end

local function start_playing()
  -- The duration is rounded down to whole seconds.
  play_end = FrameCallbacks.Time + wanted.voiceDura + 1
  StaticModuleFunc.PauseAllSound()
  -- Despite its name, this sets the volume of voices.
  SoundHelp.Instance:ChangeBGMVolume(GameSetting.GetSFXVolume())
  SoundHelp.Instance:PlaySound(wanted.voiceGuid)
end

-- Plays the voice of a chat content, or stops it if it is playing.
function voice.toggle(content)
  local was_playing = voice.playing() == content
  voice.stop_playing()
  if was_playing or record_start then return end
  wanted = content
  if SoundMsgManager.Instance:IsFileExist(content.voiceGuid) then return start_playing() end
  server.send("GetVoiceDataReq", { voiceGuid = content.voiceGuid })
end

local function on_data(response)
  if not wanted or play_end or response.voiceGuid ~= wanted.voiceGuid then return end
  if response.errCode ~= 0 then return tip("voice.expired") end
  local files = SoundMsgManager.Instance
  files:SaveFileData(response.voiceGuid, response.voiceData)
  if files:IsFileExist(response.voiceGuid) then start_playing() else tip("voice.unavailable") end
end

-- Call in every frame in which a voice may be playing.
function voice.update(now)
  if play_end and now >= play_end then voice.stop_playing() end
end

function voice.register_handlers()
  host.on("RECORD_CALLBACK", on_recording)
  server.on("GetVoiceDataRsp", on_data)
end

return voice
