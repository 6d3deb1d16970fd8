/*
 * Decides from a syntax tree whether a WHERE clause is true for each row. isTautologicalWhere
 * takes AND and OR apart itself, so that one constant side can settle an OR, and hands the rest to
 * evaluateConstant. That folds a tree from its leaves upwards and gives undefined as soon as a
 * part, such as a column, is not constant. Null is a value here, the SQL NULL, and must not be
 * confused with undefined.
 */
import { isRecord } from '@/shared/isRecord'

type Constant = number | boolean | string | null

const COMPARISONS: Partial<Record<string, (left: number, right: number) => Constant>> = {
  '>': (left, right) => left > right,
  '>=': (left, right) => left >= right,
  '<': (left, right) => left < right,
  '<=': (left, right) => left <= right,
  '+': (left, right) => left + right,
  '-': (left, right) => left - right,
}

const foldBinary = (operator: string, left: Constant, right: Constant): Constant | undefined => {
  if (operator === 'AND') return Boolean(left) && Boolean(right)
  if (operator === 'OR') return Boolean(left) || Boolean(right)
  // A comparison with NULL gives false, as it lets no row through. The values are compared
  // strictly, so 1 = '1' is false and 'x' = 'X' too.
  const isComparable = left !== null && right !== null
  if (operator === '=' || operator === '==') return isComparable && left === right
  if (operator === '<>' || operator === '!=') return isComparable && left !== right
  const areNumbers = typeof left === 'number' && typeof right === 'number'
  // An operator missing from the table gives undefined, so an unfamiliar one never makes a clause
  // look constant.
  return areNumbers ? COMPARISONS[operator]?.(left, right) : undefined
}

const foldUnary = (operator: string, value: Constant): Constant | undefined => {
  if (operator === 'NOT') return !value
  if (typeof value !== 'number') return undefined
  return operator === '-' ? -value : operator === '+' ? value : undefined
}

/** The value of an expression that holds nothing but constants. */
const evaluateConstant = (node: unknown): Constant | undefined => {
  if (!isRecord(node)) return undefined
  const operator = String(node.operator).toUpperCase()
  switch (node.type) {
    case 'number':
      return Number(node.value)
    case 'bool':
      return Boolean(node.value)
    case 'single_quote_string':
    case 'double_quote_string':
    case 'string':
      return String(node.value ?? '')
    case 'null':
      return null
    case 'unary_expr': {
      const value = evaluateConstant(node.expr)
      return value === undefined ? undefined : foldUnary(operator, value)
    }
    case 'binary_expr': {
      const left = evaluateConstant(node.left)
      const right = left === undefined ? undefined : evaluateConstant(node.right)
      return left === undefined || right === undefined ? undefined : foldBinary(operator, left, right)
    }
    default:
      return undefined
  }
}

/** Whether a WHERE clause lets every row through. */
export const isTautologicalWhere = (node: unknown): boolean => {
  if (!isRecord(node)) return false
  if (node.type === 'binary_expr') {
    const operator = String(node.operator).toUpperCase()
    // In id = 5 OR 1 = 1 the left side can't be folded, yet the right side alone lets each row
    // through.
    if (operator === 'OR') return isTautologicalWhere(node.left) || isTautologicalWhere(node.right)
    if (operator === 'AND') return isTautologicalWhere(node.left) && isTautologicalWhere(node.right)
  }
  const value = evaluateConstant(node)
  // A bare number other than 0 counts as true, as in WHERE 1. A string or NULL does not.
  return value === true || (typeof value === 'number' && value !== 0)
}
