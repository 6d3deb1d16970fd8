/**
 * One character for one, so that a caret keeps its place. The sign of a line break gives way to its twin, or a text that
 * holds it would get another line; a carriage return takes no room.
 */
const SIGNS = [
  ['↵', '⏎'],
  ['\n', '↵'],
  ['\r', '\u2060'],
] as const

/** A text field of one line drops line breaks without a word, and a comment from the database would lose them. */
export const toOneLine = (text: string): string =>
  SIGNS.reduce((line, [character, sign]) => line.replaceAll(character, sign), text)

export const fromOneLine = (line: string): string =>
  SIGNS.reduceRight((text, [character, sign]) => text.replaceAll(sign, character), line)
