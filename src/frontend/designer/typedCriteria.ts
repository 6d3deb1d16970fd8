import { explainMistyped, isMistyped, readTypedMoment, readTypedNumber } from '@/shared/typedValues'

const QUOTED_OR_OPERAND =
  /(['"`]).*?\1|(?<=^|[<>=]|\b(?:or|and|between)\s)(\s*)([-+\u2212]?\d[\d.,/:\s-]*?)(?=\s*$|\s+(?:or|and)\b)/gis

/**
 * The criteria as SQL: the numbers and days that stand alone in it are read in the window's form. What can't be read
 * matches no row.
 */
export const readTypedCriteria = (typed: string): { criteria: string; problem?: string } => {
  let problem: string | undefined
  const criteria = typed.replace(QUOTED_OR_OPERAND, (found, quote?: string, space = '', operand = '') => {
    if (quote) return found
    const number = readTypedNumber(operand)
    // The field goes on with this text: with three decimals it would be read as thousands the next time.
    if (number !== undefined) return space + number + (readTypedNumber(number) === number ? '' : '0')
    const day = readTypedMoment(operand)
    if (day) return space + day
    if (!isMistyped(operand, 'day')) return found
    problem = explainMistyped(operand, 'day')
    return `${space}NULL`
  })
  return { criteria, problem }
}
