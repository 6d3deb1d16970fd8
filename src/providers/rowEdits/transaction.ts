import type { ParameterizedStatement } from './parameterizedStatement'
import type { RowEditSession, StatementOutcome } from './rowEditDriver'

/** Statements whose number and content may depend on the outcome of earlier ones. */
export type TransactionSteps<T> = Generator<ParameterizedStatement, T, StatementOutcome>

/** Awaits only real promises: see `RowEditSession`. */
export const runTransaction = async <T>(session: RowEditSession, steps: TransactionSteps<T>): Promise<T> => {
  const begun = session.begin()
  if (begun) await begun
  try {
    let step = steps.next()
    while (!step.done) {
      const outcome = session.run(step.value)
      step = steps.next(outcome instanceof Promise ? await outcome : outcome)
    }
    const committed = session.commit()
    if (committed) await committed
    return step.value
  } catch (error) {
    try {
      const left = await session.rollback()
      if (typeof left === 'string' && error instanceof Error) error.message += `\n${left}`
    } catch {
      // The first error is the one to tell.
    }
    throw error
  }
}
