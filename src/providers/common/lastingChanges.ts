import { countOf } from '@/shared/counts'

export const SOME_MAY_LAST = 'Earlier statements of the text may have taken effect.'

/** Follows the statements of a text as they succeed, to tell what stays of them when a later one fails. */
export class LastingChanges {
  private all = 0
  private committed = 0

  constructor(private readonly sql: string) {}

  /** To be called after each statement. */
  add(isChange: boolean, isInTransaction: boolean): void {
    if (isChange) this.all += 1
    if (!isInTransaction) this.committed = this.all
  }

  /** Adds to the error what stays. A transaction that is undone takes along what wasn't committed. */
  explain(error: string, isUndone: boolean): string {
    const count = isUndone ? this.committed : this.all
    if (count === 0) return error
    if (/\bROLLBACK\b/i.test(this.sql)) return `${error}\n${SOME_MAY_LAST}`
    return `${error}\nAll the same, ${countOf(count, 'statement')} took effect. Run only the others again.`
  }
}
