/**
 * Replaces each character by exactly one, so that a caret keeps its place. As "↵" stands for a line break, a
 * "↵" in the text itself becomes "⏎". A carriage return becomes a character without width.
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
