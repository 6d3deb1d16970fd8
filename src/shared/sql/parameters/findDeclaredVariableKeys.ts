import type { SqlDialect } from '@/shared/data/sqlDialect'
import { wordsOf } from '@/shared/wordsOf'
import type { ParameterToken } from './lexSqlOutsideLiterals'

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

/** The variables that a text sets itself, so that nobody is asked for them. */
export const findDeclaredVariableKeys = (tokens: ParameterToken[], dialect: SqlDialect): Set<string> => {
  const keys = new Set<string>()
  tokens.forEach((token, index) => {
    const word = token.kind === 'word' ? token.text.toUpperCase() : ''
    if (word === 'DECLARE') addDeclared(tokens, index + 1, keys)
    if (dialect !== 'mysql') return
    const target = word === 'SET' ? tokens[index + 1] : token
    const sign = tokens[word === 'SET' ? index + 2 : index + 1]?.text
    if (isVariable(target) && (sign === ':=' || (word === 'SET' && sign === '=')))
      keys.add(target.text.toLowerCase())
  })
  return keys
}
