import type { SqlSafetyFinding } from '@/shared/data/sqlSafetyAnalysis'
import { isRecord } from '@/shared/isRecord'
import { allTargetsAreTemp } from '@/shared/sql/safety/temporaryTables'
import { isTautologicalWhere } from './constantFolding'
import { isSyntaxNode, type SyntaxNode } from './parseSql'
import { ALTER_FINDING, allRowsFinding, dropFinding, truncateFinding } from './safetyFindings'

/** The grammars report an index or a type as a column, and its schema as the column's table. */
const columnOf = ({ column }: Record<string, unknown>): unknown =>
  isRecord(column) && isRecord(column.expr) ? column.expr.value : column

const extractDropTarget = ({ keyword, name }: SyntaxNode): string => {
  const kind = typeof keyword === 'string' ? keyword.toUpperCase() : 'OBJECT'
  const first: unknown = Array.isArray(name) ? name[0] : name
  const parts = isRecord(first)
    ? [first.db, first.schema, first.table, first.name, columnOf(first), first.trigger]
    : [first]
  const named = parts.filter((part) => typeof part === 'string' && part !== '').join('.')
  return named ? `${kind} ${named}` : kind
}

const judgeRows = (
  verb: 'DELETE' | 'UPDATE',
  target: unknown,
  where: unknown,
): SqlSafetyFinding | undefined => {
  if (allTargetsAreTemp(target)) return undefined
  if (!where) return allRowsFinding(verb, 'missing', 'ast')
  return isTautologicalWhere(where) ? allRowsFinding(verb, 'tautological', 'ast') : undefined
}

const judgeStatement = (node: SyntaxNode): SqlSafetyFinding | undefined => {
  const { name, table, from, where, keyword } = node
  switch (node.type.toLowerCase()) {
    case 'drop': {
      const isTable = typeof keyword === 'string' && keyword.toUpperCase() === 'TABLE'
      return isTable && allTargetsAreTemp(name) ? undefined : dropFinding(extractDropTarget(node))
    }
    case 'truncate':
      return allTargetsAreTemp(name ?? table) ? undefined : truncateFinding()
    case 'delete':
      return judgeRows('DELETE', from ?? table, where)
    case 'update':
      return judgeRows('UPDATE', table, where)
    case 'alter':
      return allTargetsAreTemp(table ?? name) ? undefined : ALTER_FINDING
    default:
      return undefined
  }
}

/** What a parsed statement would destroy; an IF, what its branches would. */
export const judgeSyntaxTree = (node: SyntaxNode): SqlSafetyFinding[] => {
  if (node.type.toLowerCase() !== 'if')
    return [judgeStatement(node)].filter((finding) => finding !== undefined)
  const branches = [node.if_expr, node.else_expr].map((branch) => isRecord(branch) && branch.ast)
  return branches.filter(isSyntaxNode).flatMap(judgeSyntaxTree)
}
