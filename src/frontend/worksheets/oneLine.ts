/** One character for one, so that a caret keeps its place; the second takes no room. */
const SIGNS = [
  ['\n', '↵'],
  ['\r', '\u2060'],
] as const

/** A text field of one line drops line breaks without a word, and a comment from the database would lose them. */
export const toOneLine = (text: string): string =>
  SIGNS.reduce((line, [lineBreak, sign]) => line.replaceAll(lineBreak, sign), text)

export const fromOneLine = (line: string): string =>
  SIGNS.reduce((text, [lineBreak, sign]) => text.replaceAll(sign, lineBreak), line)
