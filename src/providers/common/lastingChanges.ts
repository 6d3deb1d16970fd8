import { countOf } from '@/shared/counts'

export const SOME_MAY_LAST = 'Earlier statements of the text may have taken effect.'

/** Counts the changes that a script makes, to say which of them last when a later statement fails. */
export class LastingChanges {
  private all = 0
  private committed = 0

  constructor(private readonly sql: string) {}

  /** To be called after each statement. */
  add(isChange: boolean, isInTransaction: boolean): void {
    if (isChange) this.all += 1
    if (!isInTransaction) this.committed = this.all
  }

  /** Adds how many statements took effect. If the transaction was undone, only the committed ones did. */
  explain(error: string, isUndone: boolean): string {
    const count = isUndone ? this.committed : this.all
    if (count === 0) return error
    if (/\bROLLBACK\b/i.test(this.sql)) return `${error}\n${SOME_MAY_LAST}`
    return `${error}\nAll the same, ${countOf(count, 'statement')} took effect. Run only the others again.`
  }
}
