-- Runs once in each new state, before any script: removes the functions that escape the sandbox and installs replacements.
local load_script, print_line, resume_guarded = ...
local load, setmetatable, pcall, error, type, rawget, select = load, setmetatable, pcall, error, type, rawget, select
local collect, create, status = collectgarbage, coroutine.create, coroutine.status

io, debug, package, dofile, loadfile, string.dump = nil
os = { time = os.time, date = os.date, clock = os.clock }

function collectgarbage(what)
  return what == "count" and collect("count") or 0
end

local loaded = {}

-- Runs the named script once and caches its return value.
function require(name)
  local value = loaded[name]
  if value == nil then
    value = load_script(name)(name)
    if value == nil then value = true end
    loaded[name] = value
  end
  return value
end

-- Only source text is accepted: crafted bytecode could escape the sandbox.
function _G.load(chunk, name, _, ...)
  return load(chunk, name, "t", ...)
end

local tostring = tostring
function print(...)
  local texts = {}
  for i = 1, select("#", ...) do texts[i] = tostring((select(i, ...))) end
  print_line(table.concat(texts, "\t"))
end

-- __gc is forbidden because finalizers could run in the middle of a call from C#.
function _G.setmetatable(value, meta)
  if type(meta) == "table" and rawget(meta, "__gc") ~= nil then error("scripts have no __gc", 2) end
  return setmetatable(value, meta)
end

local function finish(handler, ok, ...)
  if ok then return true, ... end
  return false, handler(...)
end

-- The standard xpcall runs the handler before unwinding, when the stack may be full or the time limit exceeded.
function xpcall(call, handler, ...)
  return finish(handler, pcall(call, ...))
end

coroutine.resume = resume_guarded

local function results(thread, ok, ...)
  if ok then return ... end
  error((...), 0)
end

function coroutine.wrap(call)
  local thread = create(call)
  return function(...) return results(thread, resume_guarded(thread, ...)) end
end
