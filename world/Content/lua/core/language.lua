-- The player's language. The game picks it at start-up: the saved choice, else the device's language, else English.

local texts = require("text_data")

local language = {}

-- Ids of the table "multilanguageecont".
local chinese, english = 1, 3

local change_language_notification = 1140

function language.id() return MultiLanguageManager.Instance.curLanguage end

function language.choose(zh, en) return language.id() == chinese and zh or en end

-- Returns a text in the current language, or nil. `key` is a name or an id.
function language.find(key)
  local text = texts[key]
  return text and language.choose(text.zh, text.en)
end

-- Returns the id by which the framework asks for a text.
function language.id_of(key) return texts[key].id end

-- True if `word` is the text in any language: other players may use another one.
function language.matches(key, word) return texts[key].zh == word or texts[key].en == word end

-- Saves the choice, then makes the game reload its texts.
local function change_to(id)
  MultiLanguageManager.Instance:SetUsingLanguage(id)
  NotificationManager.Instance:PostMessage(change_language_notification, id)
end

-- Sets up a screen's buttons "language_english" and "language_chinese". A change clears the texts that scripts have set, so
-- `reopen` must open all visible screens again.
function language.setup_buttons(page, reopen)
  local names = texts["language.own_name"]
  local choices = {
    { button = "language_english", id = english, name = names.en },
    { button = "language_chinese", id = chinese, name = names.zh },
  }
  for _, choice in ipairs(choices) do
    local is_current = choice.id == language.id()
    page:set_selected(choice.button, is_current)
    page:set_text(choice.button, choice.name)
    page:on_tap(choice.button, function()
      if is_current then return end
      change_to(choice.id)
      reopen()
    end)
  end
end

return language
