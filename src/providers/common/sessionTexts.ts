import type { SqlDialect } from '@/shared/data/sqlDialect'
import { sameName } from '@/shared/sql/sameName'
import { unquoteSqlIdentifier } from '@/shared/sql/unquoteSqlIdentifier'
import { writePlainStatements } from './plainStatements'

/** The settings that can change which rows a query reads. One with a dot or an @ is the user's own. */
const SETTING =
  /^(?:ALTER SESSION )?SET (?:SESSION )?(@\w+|\w+\.\w+|SEARCH_PATH|SCHEMA|CURRENT_SCHEMA|ROLE|AUTHORIZATION|TIMEZONE|TIME_ZONE|TIME ZONE|DATESTYLE|NLS_\w+)\b(.+)/
const RESET = /^(?:RESET|DISCARD) (\w+)/
const USE = /^USE (\S+)/
/** SQL Server needs no semicolon between two statements, and a query's hints begin with the same word. */
const TSQL_USE = /^.*\bUSE (?!(?:HINT|PLAN)\b)([^\s;]+)/s
const OWN_THINGS =
  /\b(?:CREATE(?: OR REPLACE)?(?: GLOBAL| LOCAL)?|INTO) TEMP(?:ORARY)? |\bSET_CONFIG ?\(|@[\w.$`']+ ?:=/
const TSQL_OWN_THINGS = /#\w/
/** A text without any of these words changes nothing in the session: no need to look closer. */
const CHANGES_SESSION = /\b(?:SET|RESET|DISCARD|USE|TEMP|TEMPORARY|SET_CONFIG)\b|:=|#\w/

/** A longer text is a script, whose rows nobody reads again. */
const LONGEST_QUERY = 100_000

/** Numbers don't count, since the program may run the user's SQL again with another limit. */
const toKey = (sql: string): string =>
  sql
    .trim()
    .replace(/[\s;]+$/, '')
    .replace(/\b\d+\b/g, '0')

/**
 * Knows what only the user's session has, and which texts ran with it. In another session, these texts might
 * return other rows.
 */
export class SessionTexts {
  /** The session's own database, settings and temporary tables. */
  private readonly own = new Map<string, string>()
  /** What the session had when each text last ran. */
  private readonly ownOfTexts = new Map<string, string>()

  constructor(
    private readonly dialect: SqlDialect,
    private readonly database?: string,
  ) {}

  get hasOwnState(): boolean {
    return this.own.size > 0
  }

  /** To be called for every text that the user runs. */
  add(sql: string): void {
    const plainSql = writePlainStatements(sql, this.dialect)
    if (CHANGES_SESSION.test(plainSql)) for (const statement of plainSql.split(/; ?/)) this.follow(statement)
    if (sql.length > LONGEST_QUERY) return
    if (this.hasOwnState) this.ownOfTexts.set(toKey(sql), this.describeOwn())
    else this.ownOfTexts.delete(toKey(sql))
  }

  /** The session has ended, and the next one begins anew. */
  reset(): void {
    this.own.clear()
  }

  /**
   * Whether only the user's session returns the rows that the user saw. Throws if the session has changed
   * since, or if it's unclear whether those rows are meant: a saved insight may have the same text.
   */
  needsSession(sql: string, isRerun = false): boolean {
    const own = this.ownOfTexts.get(toKey(sql))
    if (own === undefined) return false
    if (isRerun && own === this.describeOwn()) return true
    throw new Error(
      'Your SQL session last ran this statement with a database, settings or temporary tables of its own, so other rows might be read here. Run it in the SQL editor, or name lasting tables in full.',
    )
  }

  private describeOwn(): string {
    return JSON.stringify([...this.own].sort())
  }

  private follow(statement: string): void {
    const isTsql = this.dialect === 'tsql'
    const [, database] = (isTsql ? TSQL_USE : USE).exec(statement) ?? []
    // SQL Server forgets its variables at the end of the text.
    const [, setting, value = ''] = (!isTsql && SETTING.exec(statement)) || []
    const [, reset] = RESET.exec(statement) ?? []
    if (database) this.change('USE', sameName(this.database, unquoteSqlIdentifier(database)) ? '' : database)
    if (setting) this.change(setting, /\bDEFAULT$/.test(value) ? '' : value)
    if (reset === 'ALL') this.own.clear()
    else if (reset) this.own.delete(reset)
    if ((isTsql ? TSQL_OWN_THINGS : OWN_THINGS).test(statement)) this.own.set('things', '')
  }

  private change(name: string, value: string): void {
    if (value) this.own.set(name, value)
    else this.own.delete(name)
  }
}
