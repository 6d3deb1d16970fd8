import type { SqlDialect } from '@/shared/data/sqlDialect'
import { lineAt } from '@/shared/sql/editorText/lineAt'
import { writePlainStatements } from './plainStatements'
import { splitScript } from './splitScript'

export const SOME_MAY_LAST = 'Earlier statements of the text may have taken effect.'

/** The servers count such a program as one statement, and a call as one for each of its results. */
const UNCOUNTABLE = /\bCREATE\b[^;]*\b(?:PROCEDURE|FUNCTION|TRIGGER|EVENT)\b[^;]*\bBEGIN\b|\bCALL\b/

interface Stop {
  error: string
  stoppedAt?: number
}

/** Follows a script, to say where it stopped and what of it lasts. */
export class ScriptProgress {
  private ended = { statements: 0, changes: 0 }
  /** As it was when nothing was left to commit. */
  private committed = this.ended

  constructor(
    private readonly sql: string,
    private readonly dialect: SqlDialect,
  ) {}

  get hasCommitted(): boolean {
    return this.committed.statements > 0
  }

  /** To be called after each statement. */
  add(isChange: boolean, isInTransaction: boolean): void {
    const { statements, changes } = this.ended
    this.ended = { statements: statements + 1, changes: changes + Number(isChange) }
    if (!isInTransaction) this.committed = this.ended
  }

  /** Adds to the error of a statement where it stands and what lasts. `position` is where the server found it. */
  explain(error: string, isUndone: boolean | 'partly', position?: number): Stop {
    const { statements } = this.ended
    if (statements === 0) return { error, stoppedAt: position }
    const plainSql = writePlainStatements(this.sql, this.dialect)
    const isCountable = this.dialect === 'sqlite' || !UNCOUNTABLE.test(plainSql)
    const start = isCountable ? splitScript(this.sql, this.dialect)[statements]?.start : undefined
    const lines = [
      error,
      ...(start === undefined
        ? []
        : [`Stopped at statement ${statements + 1}, line ${lineAt(this.sql, start)}.`]),
      ...this.describeRest(isUndone, /\bROLLBACK\b/.test(plainSql)),
    ]
    return { error: lines.join('\n'), stoppedAt: position ?? start }
  }

  private describeRest(isUndone: boolean | 'partly', hasRollback: boolean): string[] {
    const lasting = isUndone ? this.committed : this.ended
    if (this.ended.changes === 0 || isUndone === 'partly') return []
    if (hasRollback) return [SOME_MAY_LAST]
    if (lasting.changes === 0) return ['Nothing of the text took effect.']
    if (lasting === this.ended) return ['All before it took effect: go on from there.']
    return [`Only what stands before statement ${lasting.statements + 1} took effect: go on from there.`]
  }
}
