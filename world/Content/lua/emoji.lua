-- The little pictures in messages: what a person writes between brackets, the row's tag in "expressionpropecont", and the
-- picture on the button that writes it.
return {
  { word = "微笑", tag = "smile", picture = "tex_emoji/smile" },
  { word = "大笑", tag = "laugh", picture = "tex_emoji/laugh_1" },
  { word = "大哭", tag = "cry", picture = "tex_emoji/cry_1" },
  { word = "爱心", tag = "heart", picture = "tex_emoji/heart" },
  { word = "玫瑰", tag = "rose", picture = "tex_emoji/rose" },
}
