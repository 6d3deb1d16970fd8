/**
 * The login's own schema as the server writes it: in capital letters, unless the name is quoted. A proxy
 * names in brackets whom it works for.
 */
export const getOwnerName = (username = ''): string => {
  const name = /\[(.+)\]$/.exec(username.trim())?.[1] ?? username.trim()
  return /^"(.+)"$/.exec(name)?.[1] ?? (name.toUpperCase() || 'USER')
}
