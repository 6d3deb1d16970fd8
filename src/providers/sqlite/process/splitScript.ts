import { splitSql } from '@/shared/sql/tokenizer/sqlPieces'

const BEGINS_TRIGGER = /^\s*CREATE\s+(?:TEMP\s+|TEMPORARY\s+)?TRIGGER\b/i
const ENDS_TRIGGER = /;\s*END\s*;$/i

/** The statements of a text, each with its semicolon; a trigger holds statements of its own. */
export const splitScript = (sql: string): string[] => {
  const statements: string[] = []
  let statement = ''
  /** The same statement without comments and texts. */
  let code = ''
  const end = () => {
    if (/[^\s;]/.test(code)) statements.push(statement)
    statement = ''
    code = ''
  }
  for (const { kind, source } of splitSql(sql, 'sqlite')) {
    for (const part of kind === 'code' ? source.split(/(?<=;)/) : [source]) {
      statement += part
      if (kind !== 'comment') code += kind === 'code' ? part : '?'
      else code += ' '
      if (kind === 'code' && part.endsWith(';') && (!BEGINS_TRIGGER.test(code) || ENDS_TRIGGER.test(code)))
        end()
    }
  }
  end()
  return statements
}
