/**
 * Replaces each character by exactly one, so that a caret keeps its place. "↵" stands for a line break, and a character
 * without width for a carriage return. Where the text itself holds one of these signs, the next one stands for it; the
 * last ones are private characters, which no text holds.
 */
const SIGNS = [
  ['⏎', '\uE000'],
  ['↵', '⏎'],
  ['\n', '↵'],
  ['\u2060', '\uE001'],
  ['\r', '\u2060'],
] as const

/** A text field of one line drops line breaks without a word, and a comment from the database would lose them. */
export const toOneLine = (text: string): string =>
  SIGNS.reduce((line, [character, sign]) => line.replaceAll(character, sign), text)

export const fromOneLine = (line: string): string =>
  SIGNS.reduceRight((text, [character, sign]) => text.replaceAll(sign, character), line)
