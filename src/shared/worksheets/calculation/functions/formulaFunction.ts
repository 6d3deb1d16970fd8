import { countOf } from '@/shared/counts'
import {
  type Coerced,
  scalarToBoolean,
  scalarToDateSerial,
  scalarToNumber,
  scalarToString,
} from '@/shared/worksheets/calculation/coercion'
import { type RangeMemory, WORTH_REMEMBERING } from '@/shared/worksheets/calculation/rangeMemory'
import { type EvalValue, RangeValue } from '@/shared/worksheets/calculation/rangeValue'
import { type CellScalar, EMPTY, type ErrorScalar, makeError } from '@/shared/worksheets/cellScalar'
import type { CallNode, FormulaAstNode } from '@/shared/worksheets/formula/syntaxTree'

export interface EvalContext {
  readonly memory: RangeMemory
  now(): Date
  /** A range stays a range. */
  evalNode(node: FormulaAstNode): EvalValue
}

export interface FormulaFunction {
  (args: Arguments): CellScalar
  /** Absent where any number of arguments gives a result. */
  accepts?: (count: number) => boolean
}

const RANGE_FOR_VALUE = makeError('#VALUE!', 'Range cannot be used where a single value is expected')

export const singleValueOf = (value: EvalValue): CellScalar =>
  value.kind !== 'range' ? value : value.size === 1 ? value.at(0, 0) : RANGE_FOR_VALUE

/** Ends the running function with an error value. It is no `Error`: a stack trace for each cell would be slow. */
class Failure {
  constructor(readonly error: ErrorScalar) {}
}

export const fail = (error: ErrorScalar): never => {
  throw new Failure(error)
}

export const orFail = <T extends number | string | boolean>(coerced: Coerced<T>): T =>
  typeof coerced === 'object' ? fail(coerced) : coerced

/**
 * The arguments of a call, each evaluated when it is first asked for. Those that are asked for as a number,
 * text, boolean or date end the function with their error; one that is missing is blank.
 */
export class Arguments {
  readonly count: number
  private readonly values: EvalValue[] = []

  constructor(
    readonly call: CallNode,
    readonly context: EvalContext,
  ) {
    this.count = call.args.length
  }

  /** Missing, or nothing between its commas. */
  isOmitted(index: number): boolean {
    const node = this.call.args[index]
    return !node || (node.kind === 'literal' && node.value.kind === 'empty')
  }

  any(index: number): EvalValue {
    const node = this.call.args[index]
    this.values[index] ??= node ? this.context.evalNode(node) : EMPTY
    return this.values[index]
  }

  *from(first: number): Generator<EvalValue> {
    for (let index = first; index < this.count; index++) yield this.any(index)
  }

  range(index: number): RangeValue {
    const value = this.any(index)
    return value.kind === 'range' ? value : RangeValue.of(value)
  }

  /** An error is a value like any other here. */
  scalar(index: number): CellScalar {
    return singleValueOf(this.any(index))
  }

  number(index: number): number {
    return orFail(scalarToNumber(this.scalar(index)))
  }

  whole(index: number): number {
    return Math.trunc(this.number(index))
  }

  text(index: number): string {
    return orFail(scalarToString(this.scalar(index)))
  }

  boolean(index: number): boolean {
    return orFail(scalarToBoolean(this.scalar(index)))
  }

  dateSerial(index: number): number {
    return orFail(scalarToDateSerial(this.scalar(index)))
  }
}

export const callFunction = (run: FormulaFunction, call: CallNode, context: EvalContext): CellScalar => {
  try {
    return run(new Arguments(call, context))
  } catch (thrown) {
    if (thrown instanceof Failure) return thrown.error
    throw thrown
  }
}

/** How many arguments a function takes, and what it is said to require when it gets another number. */
type Arity = readonly [accepts: (count: number) => boolean, requirement: string]

export const exactly = (wanted: number, requirement = countOf(wanted, 'argument')): Arity => [
  (count) => count === wanted,
  requirement,
]

export const between = (least: number, most: number): Arity => [
  (count) => count >= least && count <= most,
  `${least} ${most === least + 1 ? 'or' : 'to'} ${most} arguments`,
]

export const atLeast = (least: number, requirement: string): Arity => [(count) => count >= least, requirement]

/** At least one pair, after `leading` other arguments. */
export const inPairs = (leading: number, requirement: string): Arity => [
  (count) => count > leading && (count - leading) % 2 === 0,
  requirement,
]

export const taking = ([accepts, requirement]: Arity, run: FormulaFunction): FormulaFunction =>
  Object.assign(
    (args: Arguments) =>
      accepts(args.count) ? run(args) : makeError('#VALUE!', `${args.call.name} requires ${requirement}`),
    { accepts },
  )

/** For a function that reads whole ranges: a call with the same ranges and values is computed once. */
export const remembered =
  (run: FormulaFunction): FormulaFunction =>
  (args) => {
    const values = [...args.from(0)]
    if (!values.some((value) => value.kind === 'range' && value.storedSize >= WORTH_REMEMBERING))
      return run(args)
    const described = values.map((value) => (value.kind === 'range' ? [value.origin, value.height] : value))
    return args.context.memory.resultOf(args.call.name + JSON.stringify(described), () => run(args))
  }
