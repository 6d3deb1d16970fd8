import { explainMistyped, isMistyped, readTypedMoment, readTypedNumber } from '@/shared/typedValues'

const QUOTED_OR_OPERAND =
  /(['"`]).*?\1|(?<=^|[<>=]|\b(?:or|and|between)\s)(\s*)([-+\u2212]?\d[\d.,/:\s-]*?)(?=\s*$|\s+(?:or|and)\b)/gis

/** The criteria as SQL: the numbers and days that stand alone in it are read in the window's form. */
export const readTypedCriteria = (typed: string): { criteria: string; problem?: string } => {
  let problem: string | undefined
  const criteria = typed.replace(QUOTED_OR_OPERAND, (found, quote?: string, space = '', operand = '') => {
    if (quote) return found
    const number = readTypedNumber(operand)
    if (number !== undefined) return space + number
    const day = readTypedMoment(operand)
    if (isMistyped(operand, 'day')) problem = explainMistyped(operand, 'day')
    return day || problem ? `${space}'${day ?? operand}'` : found
  })
  return { criteria, problem }
}
