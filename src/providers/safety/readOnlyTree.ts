import type { ReadOnlyCheck } from '@/shared/data/readOnlyCheck'
import { isRecord } from '@/shared/isRecord'
import type { SyntaxNode } from './parseSql'

const ALLOWED_AST_TYPES = new Set(['select', 'with', 'values', 'show', 'explain', 'pragma'])

const FORBIDDEN_NESTED_AST_TYPES = new Set([
  ...['insert', 'update', 'delete', 'merge', 'create', 'drop', 'alter', 'truncate', 'replace'],
  ...['exec', 'execute', 'call', 'grant', 'revoke', 'set', 'use', 'copy', 'attach', 'detach', 'vacuum'],
  ...['begin', 'commit', 'rollback', 'do', 'lock', 'unlock'],
])

const hasSelectInto = (into: unknown): boolean => {
  if (typeof into === 'string') return into.trim() !== ''
  if (Array.isArray(into)) return into.length > 0
  return isRecord(into) && [into.position, into.expr, into.keyword].some((part) => part != null)
}

const typeOf = (node: object): string => ('type' in node ? String(node.type).toLowerCase() : '')

const inspectAstSubtree = (node: unknown, inspected: Set<object>): string | undefined => {
  if (typeof node !== 'object' || node === null || inspected.has(node)) return undefined
  inspected.add(node)
  const type = typeOf(node)
  if (FORBIDDEN_NESTED_AST_TYPES.has(type)) {
    return `Statement contains non-read-only ${type.toUpperCase()} operation, which is not permitted in Vuzuveru.`
  }
  if (type === 'select' && 'into' in node && hasSelectInto(node.into)) {
    return 'SELECT ... INTO creates tables or files and is not permitted in Vuzuveru (read-only queries only).'
  }
  for (const part of Object.values(node)) {
    const reason = inspectAstSubtree(part, inspected)
    if (reason) return reason
  }
  return undefined
}

/** Whether a parsed statement only reads, in all its parts. */
export const checkSyntaxTree = (statement: SyntaxNode): ReadOnlyCheck => {
  if (!ALLOWED_AST_TYPES.has(typeOf(statement))) {
    const type = statement.type.toUpperCase()
    return {
      ok: false,
      reason: `${type} statements are not permitted in Vuzuveru (read-only queries only).`,
    }
  }
  const reason = inspectAstSubtree(statement, new Set())
  return reason ? { ok: false, reason } : { ok: true }
}
