import type { SqlDialect } from '@/shared/data/sqlDialect'
import { splitSql } from '@/shared/sql/tokenizer/sqlPieces'

interface ScriptStatement {
  /** With its semicolon. */
  text: string
  /** Where it stands in the script, behind the comments before it. */
  start: number
}

const BEGINS_TRIGGER = /^\s*CREATE\s+(?:TEMP\s+|TEMPORARY\s+)?TRIGGER\b/i
const ENDS_TRIGGER = /;\s*END\s*;$/i

/** The statements of a text; a trigger of SQLite holds statements of its own. */
export const splitScript = (sql: string, dialect: SqlDialect): ScriptStatement[] => {
  const statements: ScriptStatement[] = []
  let text = ''
  /** The same statement without comments and texts. */
  let code = ''
  let at = 0
  let start: number | undefined
  const end = () => {
    if (/[^\s;]/.test(code)) statements.push({ text, start: start ?? at })
    text = ''
    code = ''
    start = undefined
  }
  for (const { kind, source } of splitSql(sql, dialect)) {
    for (const part of kind === 'code' ? source.split(/(?<=;)/) : [source]) {
      if (kind !== 'comment' && /\S/.test(part)) start ??= at + part.search(/\S/)
      at += part.length
      text += part
      if (kind !== 'comment') code += kind === 'code' ? part : '?'
      else code += ' '
      if (kind === 'code' && part.endsWith(';') && (!BEGINS_TRIGGER.test(code) || ENDS_TRIGGER.test(code)))
        end()
    }
  }
  end()
  return statements
}
