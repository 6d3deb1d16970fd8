import type { CellScalar, ErrorLiteral } from '@/shared/worksheets/cellScalar'
import type { QualifiedCellRef } from '@/shared/worksheets/references'

/** Offsets into a formula's text, "=" included, as a caret counts them; `end` is exclusive. */
export interface TextSpan {
  start: number
  end: number
}

export type BinaryOperator = '+' | '-' | '*' | '/' | '^' | '&' | '=' | '<>' | '<' | '<=' | '>' | '>='

export interface CellRefNode extends TextSpan, QualifiedCellRef {
  kind: 'cellRef'
}

interface RangeRefNode extends TextSpan {
  kind: 'rangeRef'
  /** The sheet named at the first corner, else the one at the second. */
  sheetName?: string
  startRef: CellRefNode
  endRef: CellRefNode
}

export type ReferenceNode = CellRefNode | RangeRefNode

export interface BinaryNode extends TextSpan {
  kind: 'binary'
  op: BinaryOperator
  left: FormulaAstNode
  right: FormulaAstNode
}

export interface CallNode extends TextSpan {
  kind: 'call'
  /** In capitals and without "_xlfn.". */
  name: string
  rawName: string
  nameStart: number
  nameEnd: number
  /** An omitted argument is an empty literal. */
  args: FormulaAstNode[]
}

/** Parentheses have no node: they widen the span of what they enclose. */
export type FormulaAstNode =
  | (TextSpan & { kind: 'literal'; value: CellScalar })
  | (TextSpan & { kind: 'error'; code: ErrorLiteral; detail?: string })
  | (TextSpan & { kind: 'unary'; op: '+' | '-'; operand: FormulaAstNode })
  | (TextSpan & { kind: 'postfixPercent'; operand: FormulaAstNode })
  | ReferenceNode
  | BinaryNode
  | CallNode

/** A range is one leaf: its corners are not its children. */
export const childrenOf = (node: FormulaAstNode): readonly FormulaAstNode[] => {
  switch (node.kind) {
    case 'unary':
    case 'postfixPercent':
      return [node.operand]
    case 'binary':
      return [node.left, node.right]
    case 'call':
      return node.args
    default:
      return []
  }
}

/** Each node comes before its children, so references come in the order of the text. */
export const walkAst = (node: FormulaAstNode, visit: (node: FormulaAstNode) => void): void => {
  visit(node)
  for (const child of childrenOf(node)) walkAst(child, visit)
}

export const referencesIn = (node: FormulaAstNode): ReferenceNode[] =>
  node.kind === 'cellRef' || node.kind === 'rangeRef' ? [node] : childrenOf(node).flatMap(referencesIn)

/** The corners in the order written; a single cell is both. */
export const cornersOf = (node: ReferenceNode): [CellRefNode, CellRefNode] =>
  node.kind === 'cellRef' ? [node, node] : [node.startRef, node.endRef]
