/** The number of the line in which a place lies, from 1. */
export const lineAt = (text: string, place: number): number => text.slice(0, place).split('\n').length

/** Where a line begins. */
export const placeOfLine = (text: string, line: number): number =>
  text
    .split('\n')
    .slice(0, line - 1)
    .reduce((place, { length }) => place + length + 1, 0)
