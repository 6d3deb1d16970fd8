import type { SqlDialect } from '@/shared/data/sqlDialect'
import { lineAt } from '@/shared/sql/editorText/lineAt'
import { onlyReads } from './onlyReads'
import { writePlainStatements } from './plainStatements'
import { splitScript } from './splitScript'

export const SOME_MAY_LAST = 'Earlier statements of the text may have taken effect.'

/** They would last longer than the text, and harm whoever doesn't think of them. */
export const SETTINGS_ENDED = 'Settings and locks of the text have ended: set them again before you go on.'

/** The servers count such a program as one statement, and a call as one for each of its results. */
const UNCOUNTABLE = /\bCREATE\b[^;]*\b(?:PROCEDURE|FUNCTION|TRIGGER|EVENT)\b[^;]*\bBEGIN\b|\bCALL\b/

interface Stop {
  error: string
  stoppedAt?: number
}

/** Both commit what stands before them. With a new transaction behind it, the server's answer doesn't show that. */
const MYSQL_COMMITS = /^(?:BEGIN|START\s+TRANSACTION|COMMIT)\b/i

/** Follows a script, to say where it stopped and what of it lasts. */
export class ScriptProgress {
  /** Statements that have ended. */
  private ended = 0
  /** Those of them after which nothing was left to commit. */
  private committed = 0

  constructor(
    private readonly sql: string,
    private readonly dialect: SqlDialect,
  ) {}

  get hasCommitted(): boolean {
    return this.committed > 0
  }

  /** To be called after each statement. */
  add(isInTransaction: boolean): void {
    this.ended += 1
    if (!isInTransaction) this.committed = this.ended
  }

  /** Adds to the error of a statement where it stands and what lasts. `position` is where the server found it. */
  explain(error: string, isUndone: boolean | 'partly', position?: number): Stop {
    const { ended, sql, dialect } = this
    if (ended === 0) return { error, stoppedAt: position }
    const plainSql = writePlainStatements(sql, dialect)
    const isCountable = dialect === 'sqlite' || !UNCOUNTABLE.test(plainSql)
    const starts = splitScript(sql, dialect).map(({ start }) => start)
    const start = isCountable ? starts[ended] : undefined
    if (dialect === 'mysql') {
      const last = starts.slice(0, ended).findLastIndex((at) => MYSQL_COMMITS.test(sql.slice(at, at + 99)))
      this.committed = Math.max(this.committed, last)
    }
    const lines = [
      error,
      ...(start === undefined ? [] : [`Stopped at statement ${ended + 1}, line ${lineAt(sql, start)}.`]),
      ...(onlyReads(sql, dialect) ? [] : this.describeRest(isUndone, plainSql)),
    ]
    return { error: lines.join('\n'), stoppedAt: position ?? start }
  }

  private describeRest(isUndone: boolean | 'partly', plainSql: string): string[] {
    const { ended, committed, dialect } = this
    if (isUndone === 'partly') return []
    // Procedures of MySQL may commit by themselves.
    const mayHaveCommitted = isUndone && dialect === 'mysql' && /\bCALL\b/.test(plainSql)
    if (mayHaveCommitted || /\bROLLBACK\b/.test(plainSql)) return [SOME_MAY_LAST]
    const lasting = isUndone ? committed : ended
    if (lasting === 0) return ['Nothing of the text took effect.']
    if (lasting === ended) return ['All before it took effect: go on from there.']
    return [`Only what stands before statement ${lasting + 1} took effect: go on from there.`]
  }
}
