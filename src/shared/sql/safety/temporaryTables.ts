import { isRecord } from '@/shared/isRecord'

const unquoteIdentifier = (name: string): string =>
  name
    .trim()
    .replace(/^\[|\]$/g, '')
    .replace(/^"|"$/g, '')
    .replace(/^`|`$/g, '')

/** SQL Server's temporary tables and table variables, in any database: `tempdb..#stage`. */
export const isTempTableTarget = (name: string): boolean => {
  const table = name.trim().replace(/;$/, '').split('.').filter(Boolean).at(-1) ?? ''
  return /^[#@]/.test(unquoteIdentifier(table))
}

/** The names in a syntax tree's list of tables. */
const extractAstTableNames = (target: unknown): string[] => {
  const references = Array.isArray(target) ? target : [target]
  const names = references.map((reference: unknown) =>
    isRecord(reference) ? (reference.table ?? reference.name) : reference,
  )
  return names.filter((name) => typeof name === 'string').filter((name) => name.trim() !== '')
}

export const allTargetsAreTemp = (target: unknown): boolean => {
  const names = extractAstTableNames(target)
  return names.length > 0 && names.every(isTempTableTarget)
}
