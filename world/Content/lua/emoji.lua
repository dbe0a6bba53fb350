-- Chat emoji: the name that the player types in brackets, the tag in the table "expressionpropecont", and the sprite
-- of the button that inserts the emoji.
return {
  { word = "微笑", tag = "smile", sprite = "tex_emoji/smile" },
  { word = "大笑", tag = "laugh", sprite = "tex_emoji/laugh_1" },
  { word = "大哭", tag = "cry", sprite = "tex_emoji/cry_1" },
  { word = "爱心", tag = "heart", sprite = "tex_emoji/heart" },
  { word = "玫瑰", tag = "rose", sprite = "tex_emoji/rose" },
}
