import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlPiece } from '@/shared/sql/tokenizer/sqlPieces'

/** Matches quoted names as a whole, so that the words in them don't count. */
const MARKS = /"[^"]*"|`[^`]*`|\[[^\]]*\]|'[^']*'|[()]|[\w$#@]+|\S/g

/** After these a statement can begin: in a WITH, a COPY or an IF, after an EXPLAIN, or in a block. */
const BEFORE_STATEMENT = /^(?:[()]|ANALY[SZ]E|VERBOSE|JSON|AS|LOOP|DO|ATOMIC)$/i

/** SQL Server needs no semicolon: there one can begin after anything but a sign, a granted right and these. */
const BEFORE_NO_STATEMENT = /^(?:[.,=<>+\-*/%&|^~]|GRANT|REVOKE|DENY|FOR|THEN)$/i

const ROW_CHANGE = /^(?:DELETE|UPDATE|MERGE)\s+(?![\s(]|FROM\s*\(|(?:AS|JOIN|SET|ON|CASCADE|NO\s+ACTION)\b)/i

/** These only store their statements for later, or explain how they would run. */
const RUNS_NOTHING =
  /^(?:EXPLAIN\b(?!\s*(?:\([^()]*)?\bANALY[SZ]E\b)|(?:CREATE|ALTER)\s[^(]{0,200}?\b(?:PROC|PROCEDURE|FUNCTION|TRIGGER|RULE|EVENT)\b)/i

/** The statements inside another one that change rows. The text must come without comments and texts. */
export const findHeldRowChanges = (statement: string, dialect: SqlDialect): string[] => {
  if (!/.\b(?:DELETE|UPDATE|MERGE)\b/is.test(statement) || RUNS_NOTHING.test(statement)) return []
  const startsBehindFor = /^SET\s+STATEMENT\b/i.test(statement)
  const canStartBehind = (before: string) =>
    BEFORE_STATEMENT.test(before) ||
    (startsBehindFor && /^FOR$/i.test(before)) ||
    (dialect === 'tsql' && before !== '' && !BEFORE_NO_STATEMENT.test(before))
  const held: string[] = []
  /** Where the inner statement of each open parenthesis begins. The first entry is for the text outside. */
  const starts: (number | undefined)[] = [undefined]
  let before = ''
  for (const { 0: mark, index } of statement.matchAll(MARKS)) {
    if (mark === '(') starts.push(undefined)
    else if (mark === ')' && starts.length > 1) {
      const start = starts.pop()
      if (start !== undefined) held.push(statement.slice(start, index))
    } else if (canStartBehind(before) && ROW_CHANGE.test(statement.slice(index, index + 80))) {
      const last = starts.length - 1
      if (starts[last] !== undefined) held.push(statement.slice(starts[last], index))
      starts[last] = index
    }
    before = mark
  }
  return [...held, ...starts.flatMap((start) => (start === undefined ? [] : statement.slice(start)))]
}

const BEFORE_SCRIPT =
  /\b(?:DO(?:\s+LANGUAGE\s+\w+)?|EXEC(?:UTE)?(?:\s+IMMEDIATE|\s*\(|\s+format\s*\()?|sp_executesql|PREPARE\s+\w+\s+FROM)\s*N?$/i

/** How many pieces may stand between the word that runs a text and that text. */
const PIECES_BEFORE = 12

/** The texts that the server is told to run: the body of a DO, the SQL of an EXECUTE. */
export const findHeldScripts = (pieces: SqlPiece[]): string[] =>
  pieces.flatMap(({ kind, source, content }, index) => {
    if (kind !== 'text' || !/DELETE|UPDATE|DROP|TRUNCATE|ALTER|MERGE|REPLACE/i.test(content)) return []
    const before = pieces
      .slice(Math.max(0, index - PIECES_BEFORE), index)
      .map((piece) => (piece.kind === 'comment' ? ' ' : piece.source.slice(-100)))
    if (!BEFORE_SCRIPT.test(before.join('').replace(/\s+/g, ' '))) return []
    return source.startsWith('$') ? content : content.replaceAll("''", "'")
  })

const REPLACED = /\bCREATE\s+OR\s+REPLACE\s+(TABLE|DATABASE|SCHEMA)\s+([^\s;(,]+)/i

/** The object that CREATE OR REPLACE drops, with everything in it, before it creates the new one. */
export const findReplacedObject = (statement: string): string | undefined => {
  const [, kind, name] = REPLACED.exec(statement) ?? []
  return kind && `${kind.toUpperCase()} ${name}`
}
