/*
 * Decides between values by their truth. AND and OR share one loop that differs in the value that
 * settles it, while IF, IFS and IFERROR pick one of their arguments. As arguments are evaluated
 * when first asked for, a branch that is not picked is not evaluated, and its errors do not show.
 */
import { scalarToBoolean } from '@/shared/worksheets/calculation/coercion'
import { booleanScalar, makeError } from '@/shared/worksheets/cellScalar'
import { atLeast, between, exactly, type FormulaFunction, inPairs, orFail, taking } from './formulaFunction'

/** The first value that equals `decisive` settles the result; errors behind it are never seen. */
const settledBy = (decisive: boolean): FormulaFunction =>
  taking(atLeast(1, 'at least 1 argument'), (args) => {
    let hasLogicals = false
    for (const value of args.from(0)) {
      if (value.kind !== 'range') {
        // A single value is converted or ends the function with its error, unlike a cell in a
        // range, which is skipped when it is text or blank.
        if (orFail(scalarToBoolean(value)) === decisive) return booleanScalar(decisive)
        hasLogicals = true
        continue
      }
      for (let row = 0; row < value.storedHeight; row++)
        for (let col = 0; col < value.storedWidth; col++) {
          const cell = value.at(row, col)
          if (cell.kind === 'error') return cell
          if (cell.kind !== 'boolean' && cell.kind !== 'number') continue
          if (Boolean(cell.value) === decisive) return booleanScalar(decisive)
          hasLogicals = true
        }
    }
    // Nothing was decisive, so all logicals seen were the opposite: AND gives TRUE here and OR
    // gives FALSE.
    return hasLogicals
      ? booleanScalar(!decisive)
      : makeError('#VALUE!', `${args.call.name} found no logical values`)
  })

export const LOGIC_FUNCTIONS = {
  IF: taking(between(2, 3), (args) => {
    if (args.boolean(0)) return args.scalar(1)
    return args.count === 3 ? args.scalar(2) : booleanScalar(false)
  }),
  IFS: taking(inPairs(0, 'pairs of condition and value arguments'), (args) => {
    // Conditions stand at even places with their values right behind them, and the first true one
    // ends the search.
    for (let test = 0; test < args.count; test += 2) if (args.boolean(test)) return args.scalar(test + 1)
    return makeError('#N/A', 'No condition in IFS evaluated to TRUE')
  }),
  AND: settledBy(false),
  OR: settledBy(true),
  NOT: taking(exactly(1), (args) => booleanScalar(!args.boolean(0))),
  IFERROR: taking(exactly(2), (args) => args.scalar(args.scalar(0).kind === 'error' ? 1 : 0)),
} satisfies Record<string, FormulaFunction>
