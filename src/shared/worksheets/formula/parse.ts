/*
 * Turns the text of a formula into a syntax tree, or into a message with the span it concerns. The
 * text is first cut into tokens, then a recursive parser reads them with one token in view. A
 * minimum precedence, passed down with each call, decides which operators an operand may take in.
 * Syntax errors travel up as an exception and become a plain result at the edge, while other
 * exceptions pass through. Closing open parentheses works on the raw text alone, so it can run
 * before a parse.
 */
import { isFormulaText } from '@/shared/worksheets/cellInput'
import { booleanScalar, EMPTY, numberScalar, textScalar } from '@/shared/worksheets/cellScalar'
import {
  type BinaryOperator,
  type CallNode,
  type CellRefNode,
  childrenOf,
  type FormulaAstNode,
  type ReferenceNode,
  type TextSpan,
} from './syntaxTree'
import { endOfQuoted, type FormulaSyntaxError, type FormulaToken, tokenizeFormula } from './tokenize'

/**
 * Exactly one of the two is set, so a test of either narrows the other.
 */
export type FormulaParseResult =
  { ast: FormulaAstNode; error?: undefined } | { ast: null; error: FormulaSyntaxError }

/**
 * The higher number binds tighter: in 1+2*3 the right side of "+" is parsed with a minimum of 31,
 * and "*" with 40 still joins it.
 */
const PRECEDENCE: Record<BinaryOperator, number> = {
  '=': 10,
  '<>': 10,
  '<': 10,
  '<=': 10,
  '>': 10,
  '>=': 10,
  '&': 20,
  '+': 30,
  '-': 30,
  '*': 40,
  '/': 40,
  '^': 50,
}
/** Above "^", as in every spreadsheet: -2^2 is 4. */
const UNARY_PREC = 55

/** Keeps trees shallow enough for functions that walk them recursively. */
const MAX_DEPTH = 512
const TOO_DEEP = 'Formula is too deeply nested'

/**
 * A class of its own lets parseFormula tell a syntax error from a fault in the program.
 */
class FormulaParseException extends Error {
  constructor(
    message: string,
    readonly span: TextSpan,
  ) {
    super(message)
  }
}

/** In capitals and without the prefix under which files store the newer functions. */
const bareFunctionName = (rawName: string): string => rawName.toUpperCase().replace(/^_XLFN\./, '')

const parseCellRefToken = ({ ref, start, end }: FormulaToken & { type: 'CELL_REF' }): CellRefNode => {
  const { row, col, absRow, absCol, sheetName } = ref
  return { kind: 'cellRef', sheetName, row, col, absRow, absCol, start, end }
}

/**
 * Good for one parse: nothing sets index and depth back. `token` is the one at `index`, not yet
 * consumed.
 */
class PrattParser {
  private index = 0
  private depth = 0
  private token: FormulaToken

  /**
   * `first` must be tokens[0], as advance goes on to index 1. Passing it apart spares a check for
   * an empty list.
   */
  constructor(
    first: FormulaToken,
    private readonly tokens: readonly FormulaToken[],
  ) {
    this.token = first
  }

  parse(): FormulaAstNode {
    const root = this.parseExpression(0)
    // Without this, a formula such as =A:A would pass as its first name, and the rest would be
    // dropped.
    if (!this.isAt('EOF')) this.fail(`Unexpected trailing token "${this.token.lexeme}"`)
    return root
  }

  private isAt(type: FormulaToken['type']): boolean {
    return this.token.type === type
  }

  private advance(): FormulaToken {
    const passed = this.token
    // Behind the last token the current one stays, so the parser keeps seeing EOF.
    this.token = this.tokens[++this.index] ?? passed
    return passed
  }

  private accept(type: FormulaToken['type']): FormulaToken | undefined {
    return this.isAt(type) ? this.advance() : undefined
  }

  /**
   * The span is that of the current token unless given. A caller that has already advanced past
   * the culprit has to pass it.
   */
  private fail(message: string, span: TextSpan = this.token): never {
    throw new FormulaParseException(message, span)
  }

  private parseExpression(minPrec: number): FormulaAstNode {
    // Groups, arguments and signs all come back through here, so this one counter bounds the call
    // stack. It is not lowered when an exception leaves, which ends the parse anyway.
    if (++this.depth > MAX_DEPTH) this.fail(TOO_DEEP)
    let left = this.parsePrefix()
    for (;;) {
      const { token } = this
      // A percent sign binds whatever the minimum is: in 2^50% the call for the right side takes
      // it, which gives 2^(50%).
      if (this.accept('PERCENT')) {
        left = { kind: 'postfixPercent', operand: left, start: left.start, end: token.end }
      } else if (token.type === 'OPERATOR' && PRECEDENCE[token.lexeme] >= minPrec) {
        this.advance()
        // One more than its own precedence makes equal operators group from the left: 8-3-2 leaves
        // the second minus to this loop and gives (8-3)-2. By the same rule 2^3^2 is (2^3)^2.
        const right = this.parseExpression(PRECEDENCE[token.lexeme] + 1)
        left = { kind: 'binary', op: token.lexeme, left, right, start: left.start, end: right.end }
      } else break
    }
    this.depth--
    return left
  }

  private parsePrefix(): FormulaAstNode {
    const token = this.advance()
    const { lexeme, start, end } = token
    switch (token.type) {
      case 'NUMBER':
        return { kind: 'literal', value: numberScalar(Number(lexeme)), start, end }
      case 'STRING':
        return { kind: 'literal', value: textScalar(lexeme.slice(1, -1).replaceAll('""', '"')), start, end }
      case 'BOOLEAN':
        return { kind: 'literal', value: booleanScalar(lexeme.toUpperCase() === 'TRUE'), start, end }
      case 'ERROR':
        // Read from `token`, whose type the case narrows; the lexeme taken out above keeps the
        // wider one.
        return { kind: 'error', code: token.lexeme, start, end }
      case 'CELL_REF':
        return this.parseReference(parseCellRefToken(token))
      case 'IDENT':
        // A name without a parenthesis is no syntax error: the rest of the formula still gets its
        // tree.
        return this.accept('LPAREN')
          ? this.parseCall(token)
          : { kind: 'error', code: '#NAME?', detail: `Unknown name: ${lexeme}`, start, end }
      case 'LPAREN': {
        const inner = this.parseExpression(0)
        inner.start = start
        inner.end = (this.accept('RPAREN') ?? this.fail('Expected closing ")"')).end
        return inner
      }
      default: {
        // EOF has an empty lexeme, so the message shows its type instead.
        if (lexeme !== '+' && lexeme !== '-') this.fail(`Unexpected token "${lexeme || token.type}"`, token)
        const operand = this.parseExpression(UNARY_PREC)
        return { kind: 'unary', op: lexeme, operand, start, end: operand.end }
      }
    }
  }

  /**
   * Takes one colon at most: in A1:B2:C3 the second is left over and fails as a trailing token.
   */
  private parseReference(startRef: CellRefNode): ReferenceNode {
    if (!this.accept('COLON')) return startRef
    const token = this.advance()
    if (token.type !== 'CELL_REF') this.fail('Expected cell reference after ":" in range', token)
    const endRef = parseCellRefToken(token)
    const sheetName = startRef.sheetName ?? endRef.sheetName
    return { kind: 'rangeRef', sheetName, startRef, endRef, start: startRef.start, end: endRef.end }
  }

  /**
   * The opening parenthesis has been consumed by the caller.
   */
  private parseCall({ lexeme: rawName, start, end: nameEnd }: FormulaToken): CallNode {
    const args: FormulaAstNode[] = []
    if (!this.isAt('RPAREN')) {
      // Each comma calls for one more argument, so (1,,) has three, the last two empty. Only a
      // parenthesis closed at once gives none.
      do args.push(this.parseArgument())
      while (this.accept('COMMA'))
    }
    const { end } = this.accept('RPAREN') ?? this.fail('Expected closing ")" for function call')
    return {
      kind: 'call',
      name: bareFunctionName(rawName),
      rawName,
      nameStart: start,
      nameEnd,
      args,
      start,
      end,
    }
  }

  private parseArgument(): FormulaAstNode {
    const { start } = this.token
    return this.isAt('COMMA') || this.isAt('RPAREN')
      ? { kind: 'literal', value: EMPTY, start, end: start }
      : this.parseExpression(0)
  }
}

/** A chain like 1+1+1+… deepens the tree without deepening the parser. */
const isTooDeep = (root: FormulaAstNode): boolean => {
  let level = [root]
  // Goes down level by level without recursion, so a deep tree cannot exhaust the stack here.
  // Whatever is left after 512 levels lies too deep.
  for (let depth = 0; depth < MAX_DEPTH && level.length > 0; depth++) level = level.flatMap(childrenOf)
  return level.length > 0
}

/** The text may begin with "=" or not. */
export const parseFormula = (raw: string): FormulaParseResult => {
  const failure = (message: string, { start, end }: TextSpan = { start: 0, end: raw.length }) => ({
    ast: null,
    error: { message, start, end },
  })
  const { tokens, error } = tokenizeFormula(raw)
  if (error) return { ast: null, error }
  const [first] = tokens
  if (!first || first.type === 'EOF') return failure('Empty formula')
  try {
    const ast = new PrattParser(first, tokens).parse()
    // A tree has no more levels than the formula has tokens, so short formulas are spared the
    // walk.
    return tokens.length > MAX_DEPTH && isTooDeep(ast) ? failure(TOO_DEEP) : { ast }
  } catch (thrown) {
    if (thrown instanceof FormulaParseException) return failure(thrown.message, thrown.span)
    throw thrown
  }
}

/** Adds the closing parentheses that a formula still lacks. */
export const autoCloseFormulaParens = (raw: string): string => {
  if (!isFormulaText(raw)) return raw
  // Does not fall below zero: a surplus ")" does not cancel a "(" that comes later.
  let open = 0
  for (let at = 0; at < raw.length; at++) {
    const char = raw[at]
    // Stops on the closing quote, as the loop itself steps past it. An unclosed quote hides
    // everything up to the end.
    if (char === '"' || char === "'") at = (endOfQuoted(raw, at) ?? raw.length) - 1
    else if (char === '(') open++
    else if (char === ')' && open > 0) open--
  }
  return open > 0 ? raw.trimEnd() + ')'.repeat(open) : raw
}
