-- Runs once in each new state, before all scripts: takes away what leads out of the game, and brings what they have instead.
local load_script, print_line, resume_guarded = ...
local load, setmetatable, pcall, error, type, rawget, select = load, setmetatable, pcall, error, type, rawget, select
local collect, create, status = collectgarbage, coroutine.create, coroutine.status

io, debug, package, dofile, loadfile, string.dump = nil
os = { time = os.time, date = os.date, clock = os.clock }

function collectgarbage(what)
  return what == "count" and collect("count") or 0
end

local loaded = {}

-- The value that the script of this name returned when it ran; it runs once.
function require(name)
  local value = loaded[name]
  if value == nil then
    value = load_script(name)(name)
    if value == nil then value = true end
    loaded[name] = value
  end
  return value
end

-- Compiled chunks could break out of the state, so only text is taken.
function _G.load(chunk, name, _, ...)
  return load(chunk, name, "t", ...)
end

local tostring = tostring
function print(...)
  local texts = {}
  for i = 1, select("#", ...) do texts[i] = tostring((select(i, ...))) end
  print_line(table.concat(texts, "\t"))
end

-- Finalizers would run in the midst of the game's own work.
function _G.setmetatable(value, meta)
  if type(meta) == "table" and rawget(meta, "__gc") ~= nil then error("scripts have no __gc", 2) end
  return setmetatable(value, meta)
end

local function finish(handle, done, ...)
  if done then return true, ... end
  return false, handle(...)
end

-- Lua's own runs the handler while the stack may be full or the time used up.
function xpcall(call, handle, ...)
  return finish(handle, pcall(call, ...))
end

coroutine.resume = resume_guarded

local function results(thread, done, ...)
  if done then return ... end
  error((...), 0)
end

function coroutine.wrap(call)
  local thread = create(call)
  return function(...) return results(thread, resume_guarded(thread, ...)) end
end
