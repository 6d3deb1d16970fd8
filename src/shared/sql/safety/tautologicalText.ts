const CLAUSE_BEHIND_WHERE =
  /\b(?:ORDER BY|GROUP BY|RETURNING\b|OPTION ?\(\w|FOR JSON\b|FOR XML\b|END TRY\b|END CATCH\b|END\b).*$/i

const ALWAYS_TRUE = /^(?:1 ?= ?1|TRUE|1|0 ?= ?0|1 ?<> ?2|1 ?!= ?2|'([^']*)' ?= ?'\1')$/i
const OR_ALWAYS_TRUE = /\bOR \(? ?(?:1 ?= ?1|TRUE|'([^']*)' ?= ?'\1')/i

const withoutParenthesesAround = (condition: string): string => {
  let end = condition.length
  while (condition[end - 1] === ')' || condition[end - 1] === ' ') end--
  return condition.slice(0, end).replace(/^[ (]+/, '')
}

/** Whether the text behind a WHERE lets every row through, as far as a text tells. */
export const isTautologicalWhereText = (text: string): boolean => {
  const condition = withoutParenthesesAround(text.replace(/\s+/g, ' ').replace(CLAUSE_BEHIND_WHERE, ''))
  return ALWAYS_TRUE.test(condition) || OR_ALWAYS_TRUE.test(condition)
}
