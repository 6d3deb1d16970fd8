/** The text on one line, and in at most so many characters with its ellipsis. */
export const truncateText = (raw: string, maxChars: number): string => {
  const text = raw.replace(/\s+/g, ' ').trim()
  return text.length <= maxChars ? text : `${text.slice(0, Math.max(0, maxChars - 1)).trimEnd()}…`
}
