/*
 * Joins, cuts and changes texts. Arguments are converted to text on reading, so an error among
 * them ends the function, and the results are wrapped as text values, except for the length.
 * CONCAT and TEXTJOIN share one joining loop, while small factories supply the argument checks for
 * the functions that cut or change a single text. Joining and substituting can make a text longer,
 * so they check the length first.
 */
import { scalarToString } from '@/shared/worksheets/calculation/coercion'
import { makeError, numberScalar, textScalar } from '@/shared/worksheets/cellScalar'
import {
  type Arguments,
  atLeast,
  between,
  exactly,
  type FormulaFunction,
  fail,
  orFail,
  taking,
} from './formulaFunction'

/** Thirty cells that each double the one above would otherwise use up the memory. */
export const MAX_TEXT_LENGTH = 10_000_000
export const TEXT_TOO_LONG = makeError('#VALUE!', 'Resulting text is too long')

/**
 * Callers pass the length they are about to build, so an oversized text is refused before it takes
 * up memory.
 */
const checkLength = (length: number): void => {
  if (length > MAX_TEXT_LENGTH) fail(TEXT_TOO_LONG)
}

/** Blank cells are never visited: their delimiters follow from the distance between two texts. */
const joined = (args: Arguments, first: number, delimiter: string, skipsEmpty: boolean): string => {
  let result = ''
  let lastPlace = 0
  const append = (text: string, place: number) => {
    // When empty texts are skipped, the gap is 0 before the first text and 1 afterwards. Otherwise
    // it is the distance in cells: "a" at place 0 and "d" at place 3 with a comma give "a,,,d".
    const gap = skipsEmpty ? Math.sign(result.length) : place - lastPlace
    checkLength(result.length + gap * delimiter.length + text.length)
    result += delimiter.repeat(gap) + text
    lastPlace = place
  }
  let places = 0
  for (let index = first; index < args.count; index++) {
    const range = args.range(index)
    range.forEach((cell, position) => {
      const text = orFail(scalarToString(cell))
      if (text) append(text, places + position)
    })
    // The full size counts, blank cells included, so that places run on across the arguments.
    places += range.size
  }
  // Blanks at the end still need their delimiters: "a" and two blank cells give places 3, a gap of
  // 2 and "a,,".
  if (!skipsEmpty) append('', places - 1)
  return result
}

const cutting = (cut: (text: string, count: number) => string): FormulaFunction =>
  taking(between(1, 2), (args) => {
    const text = args.text(0)
    const count = args.count === 2 ? args.whole(1) : 1
    return count < 0
      ? makeError('#VALUE!', `${args.call.name} num_chars must be >= 0`)
      : textScalar(cut(text, count))
  })

const changing = (change: (text: string) => string): FormulaFunction =>
  taking(exactly(1), (args) => textScalar(change(args.text(0))))

const mid: FormulaFunction = (args) => {
  const [text, start, count] = [args.text(0), args.whole(1), args.whole(2)]
  // MID counts from 1 and slice from 0; a start beyond the end gives an empty text.
  return start < 1 || count < 0
    ? makeError('#VALUE!', 'MID start_num >= 1 and num_chars >= 0')
    : textScalar(text.slice(start - 1, start - 1 + count))
}

const substitute: FormulaFunction = (args) => {
  const [text, oldText, newText] = [args.text(0), args.text(1), args.text(2)]
  // Splitting by an empty text would cut between the characters and put newText there.
  if (oldText === '') return textScalar(text)
  const pieces = text.split(oldText)
  if (args.count === 3) {
    // There is one occurrence fewer than there are pieces, and each changes the length by the same
    // difference.
    checkLength(text.length + (pieces.length - 1) * (newText.length - oldText.length))
    return textScalar(pieces.join(newText))
  }
  const instance = args.whole(3)
  if (instance < 1) return makeError('#VALUE!', 'SUBSTITUTE instance_num must be >= 1')
  // Three pieces mean two occurrences, so instance 3 does not exist and the text stays as it is.
  if (instance >= pieces.length) return textScalar(text)
  checkLength(text.length + newText.length)
  // For instance 2 of "-" in "a-b-c" with "+", the first two pieces are rejoined to "a-b", then
  // "+" and "c" follow.
  return textScalar(pieces.slice(0, instance).join(oldText) + newText + pieces.slice(instance).join(oldText))
}

/**
 * RIGHT slices from the length less the count because slice(-0) would return the whole text for a
 * count of 0. The maximum keeps a count above the length from going negative, which slice would
 * read from the end.
 */
export const TEXT_FUNCTIONS = {
  CONCAT: (args) => textScalar(joined(args, 0, '', true)),
  TEXTJOIN: taking(atLeast(3, 'delimiter, ignore_empty, and at least 1 text arg'), (args) =>
    textScalar(joined(args, 2, args.text(0), args.boolean(1))),
  ),
  LEFT: cutting((text, count) => text.slice(0, count)),
  RIGHT: cutting((text, count) => text.slice(Math.max(0, text.length - count))),
  MID: taking(exactly(3), mid),
  LEN: taking(exactly(1), (args) => numberScalar(args.text(0).length)),
  TRIM: changing((text) => text.trim().replace(/ {2,}/g, ' ')),
  UPPER: changing((text) => text.toUpperCase()),
  LOWER: changing((text) => text.toLowerCase()),
  SUBSTITUTE: taking(between(3, 4), substitute),
} satisfies Record<string, FormulaFunction>
