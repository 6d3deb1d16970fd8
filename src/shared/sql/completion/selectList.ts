import { type CompletionToken, findMatchingCloseParen, isKeyword, isSymbol } from './tokenizeSql'

/** The places of the wanted tokens that stand outside parentheses. */
export const topLevelPlaces = (
  tokens: CompletionToken[],
  isWanted: (token: CompletionToken) => boolean,
): number[] => {
  const places: number[] = []
  let depth = 0
  tokens.forEach((token, at) => {
    if (depth === 0 && isWanted(token)) places.push(at)
    if (isSymbol(token, '(')) depth++
    else if (isSymbol(token, ')')) depth--
  })
  return places
}

const endsList = (token: CompletionToken): boolean => isKeyword(token, 'FROM') || isKeyword(token, 'UNION')
const isComma = (token: CompletionToken): boolean => isSymbol(token, ',')

/** DISTINCT, ALL and TOP stand in front of the first expression. */
const firstExpressionStart = (list: CompletionToken[]): number => {
  const start = isKeyword(list[0], 'DISTINCT') || isKeyword(list[0], 'ALL') ? 1 : 0
  if (!isKeyword(list[start], 'TOP')) return start
  return isSymbol(list[start + 1], '(') ? findMatchingCloseParen(list, start + 1) + 1 : start + 2
}

interface SelectList {
  expressions: CompletionToken[][]
  /** The tokens from the list's FROM on. */
  rest: CompletionToken[]
}

/** The list of the first SELECT, at whatever depth it stands. */
export const readSelectList = (tokens: CompletionToken[]): SelectList => {
  const select = tokens.findIndex((token) => isKeyword(token, 'SELECT'))
  if (select < 0) return { expressions: [], rest: [] }

  const behind = tokens.slice(select + 1)
  const [end = behind.length] = topLevelPlaces(behind, endsList)
  const whole = behind.slice(0, end)
  const list = whole.slice(firstExpressionStart(whole))
  let start = 0
  const expressions = [...topLevelPlaces(list, isComma), list.length].map((comma) => {
    const expression = list.slice(start, comma)
    start = comma + 1
    return expression
  })
  return { expressions: expressions.filter((expression) => expression.length > 0), rest: behind.slice(end) }
}
