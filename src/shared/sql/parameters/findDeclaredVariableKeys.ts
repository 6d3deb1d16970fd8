import type { SqlDialect } from '@/shared/data/sqlDialect'
import { wordsOf } from '@/shared/wordsOf'
import { lexAroundParameters, type ParameterToken } from './lexSqlOutsideLiterals'

const AFTER_DECLARE = new Set(
  wordsOf(`
    SELECT INSERT UPDATE DELETE MERGE WITH SET IF WHILE BEGIN END EXEC EXECUTE PRINT RETURN CREATE ALTER DROP
    DECLARE FROM WHERE
  `),
)

const isVariable = (token: ParameterToken | undefined): token is ParameterToken =>
  token?.kind === 'param' && token.prefix === '@'

/** `DECLARE @a INT = @b, @t TABLE (x INT, y INT)` declares @a and @t, not @b. */
const addDeclared = (tokens: ParameterToken[], start: number, keys: Set<string>): void => {
  let expected = true
  let depth = 0
  for (let index = start; index < tokens.length; index++) {
    const token = tokens[index]
    if (!token || token.text === ';') return
    if (token.text === '(') depth++
    else if (token.text === ')') depth = Math.max(0, depth - 1)
    else if (depth > 0) continue
    else if (token.text === ',') expected = true
    else if (token.kind === 'word') {
      const word = token.text.toUpperCase()
      if (word === 'GO' || (!expected && AFTER_DECLARE.has(word))) return
    } else if (expected && isVariable(token)) {
      keys.add(token.text.toLowerCase())
      expected = false
    }
  }
}

const isWord = (token: ParameterToken | undefined, word: string): boolean =>
  token?.kind === 'word' && token.text.toUpperCase() === word

/** `SELECT 1, 2 INTO @a, @b` */
const isBehindInto = (tokens: ParameterToken[], index: number): boolean => {
  let before = index - 1
  while (tokens[before]?.text === ',' && isVariable(tokens[before - 1])) before -= 2
  return isWord(tokens[before], 'INTO')
}

/** MySQL's variables aren't declared, but assigned, or set by a procedure that is called with them. */
const addUserVariables = (tokens: ParameterToken[], keys: Set<string>): void => {
  let verb: ParameterToken | undefined
  let depth = 0
  tokens.forEach((token, index) => {
    const previous = tokens[index - 1]
    const next = tokens[index + 1]?.text ?? ''
    if (token.text === ';') {
      verb = undefined
      depth = 0
      return
    }
    verb ??= token
    if (token.text === '(') depth++
    else if (token.text === ')') depth--
    else if (isVariable(token)) {
      const isNextInSet = isWord(verb, 'SET') && depth === 0 && previous?.text === ','
      const isAssigned = next === ':=' || (next === '=' && (isWord(previous, 'SET') || isNextInSet))
      const isArgument =
        isWord(verb, 'CALL') && depth === 1 && /^[(,]$/.test(previous?.text ?? '') && /^[),]$/.test(next)
      if (isAssigned || isArgument || isBehindInto(tokens, index)) keys.add(token.text.toLowerCase())
    }
  })
}

/** The variables that a text sets itself, so that nobody is asked for them. */
export const findDeclaredVariableKeys = (tokens: ParameterToken[], dialect: SqlDialect): Set<string> => {
  const keys = new Set<string>()
  tokens.forEach((token, index) => {
    if (isWord(token, 'DECLARE')) addDeclared(tokens, index + 1, keys)
  })
  if (dialect === 'mysql') addUserVariables(tokens, keys)
  return keys
}

/** The variables that a text leaves to later ones: MySQL keeps them as long as the session. */
export const findLastingVariableKeys = (sql: string, dialect: SqlDialect): string[] =>
  dialect === 'mysql' ? [...findDeclaredVariableKeys(lexAroundParameters(sql, dialect), dialect)] : []
