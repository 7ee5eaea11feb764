export const aliasMaxLength = 50
