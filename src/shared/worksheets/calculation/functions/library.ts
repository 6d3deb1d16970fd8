import { CONDITIONAL_FUNCTIONS } from './conditional'
import { DATE_FUNCTIONS } from './date'
import type { FormulaFunction } from './formulaFunction'
import { LOGIC_FUNCTIONS } from './logic'
import { LOOKUP_FUNCTIONS } from './lookup'
import { MATH_FUNCTIONS } from './math'
import { TEXT_FUNCTIONS } from './text'

const LIBRARY = {
  ...MATH_FUNCTIONS,
  ...LOGIC_FUNCTIONS,
  ...CONDITIONAL_FUNCTIONS,
  ...LOOKUP_FUNCTIONS,
  ...TEXT_FUNCTIONS,
  ...DATE_FUNCTIONS,
}

export type FunctionName = keyof typeof LIBRARY

/** The whole language: the functions that Excel, Google Sheets and Apple Numbers have in common. */
export const FORMULA_FUNCTIONS: ReadonlyMap<string, FormulaFunction> = new Map(Object.entries(LIBRARY))

export const UNIVERSAL_FUNCTION_NAMES: ReadonlySet<string> = new Set(FORMULA_FUNCTIONS.keys())

/** Their result changes with the clock. */
export const VOLATILE_FUNCTIONS: ReadonlySet<string> = new Set<FunctionName>(['TODAY'])

/** Files store these under the prefix "_xlfn.", and older programs lack them. */
export const XLFN_FUNCTIONS: ReadonlySet<string> = new Set<FunctionName>([
  'XLOOKUP',
  'IFS',
  'TEXTJOIN',
  'CONCAT',
])
