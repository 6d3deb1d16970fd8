/*
 * Sorts database functions into buckets by kind or by schema. For the kind, a table result, read
 * from the definition or guessed from the name, settles the matter first. The remaining functions
 * are judged by words in their names, tested in a fixed order once a leading prefix is cut off.
 */
import type { CatalogRoutine } from '@/shared/data/schemaCatalog'
import { bySchema } from './bySchema'
import { containing } from './nameWords'
import { type BucketLook, makeBuckets, sortInto } from './smartBucket'

type FunctionReturnKind = 'table' | 'scalar'

/** From its definition, else guessed from its name. */
export const extractFunctionReturnKind = ({
  name,
  definition = '',
}: CatalogRoutine): FunctionReturnKind | undefined => {
  if (/\bRETURNS\s+(?:@\w+\s+)?TABLE\b/i.test(definition)) return 'table'
  if (/\bRETURNS\s+[a-z_]/i.test(definition)) return 'scalar'
  // Also reached when a definition has neither form. "split" counts anywhere in the name, but
  // "list" only at its end, as in "GetOrderList".
  return /^(?:tvf|tf)_|split|(?:table|rows|list)$/i.test(name) ? 'table' : undefined
}

const FUNC_PREFIX_RE = /^(?:udf|fn|func|tvf|tf|sf|f)_/i
/**
 * Tied to the start of the name, because "is" also occurs inside words such as "discount".
 */
const FUNC_QUESTION_RE = /^(?:is|has|can)[a-z_]/i
const FUNC_VALID_LOOKUP_RE = containing(
  'check valid verify exists match lookup get find resolve map code status allowed eligible',
)
const FUNC_FORMAT_RE =
  containing(`format fmt parse split trim clean slug mask escape concat join name text str json
  xml csv title upper lower pad phone email address display label pretty`)
const FUNC_MATH_DATE_RE =
  containing(`date time age day month year week quarter fiscal duration calc sum avg rate tax
  discount price fee total pct percent round distance score convert amount balance business working diff add`)

const KINDS = {
  table: { label: 'Table-Valued', colorToken: 'series1', icon: 'layers' },
  format: { label: 'Scalar — Formatting & Parsing', colorToken: 'series3', icon: 'file-text' },
  math: { label: 'Scalar — Math & Dates', colorToken: 'series2', icon: 'trending-up' },
  validation: { label: 'Scalar — Validation & Lookup', colorToken: 'series4', icon: 'shield' },
  general: { label: 'General Functions', colorToken: 'series8', icon: 'cog' },
} satisfies Record<string, BucketLook>

const kindOf = (routine: CatalogRoutine): keyof typeof KINDS => {
  if (extractFunctionReturnKind(routine) === 'table') return 'table'
  const name = routine.name.replace(FUNC_PREFIX_RE, '')
  // The first match wins: "fn_GetOrderTotal" becomes "GetOrderTotal", and "get" makes it
  // validation before "total" could make it math.
  if (FUNC_QUESTION_RE.test(name) || FUNC_VALID_LOOKUP_RE.test(name)) return 'validation'
  if (FUNC_FORMAT_RE.test(name)) return 'format'
  return FUNC_MATH_DATE_RE.test(name) ? 'math' : 'general'
}

export const groupFunctions = (functions: readonly CatalogRoutine[], strategy?: string) =>
  makeBuckets('functions', strategy, {
    kind: () => sortInto(KINDS, functions, kindOf),
    schema: () => bySchema(functions),
  })
