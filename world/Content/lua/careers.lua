-- What a role can be, by the number under which the server knows it: the character on its seal, and its name.
return {
  { sign = "剑", name = "剑客" },
  { sign = "术", name = "术士" },
  { sign = "弓", name = "游侠" },
  { sign = "医", name = "医师" },
}
