/*
 * Decides at run time whether an unknown value has the form of a query graph that can be drawn.
 * Small checks of single values are wrapped by functions that return larger checks, and together
 * they make one nested description, built when the module loads. The exported guard applies that
 * description first, because its later steps read the lists and their ids without testing that
 * they exist. Ids have to differ within a list, but a table and a join may share one.
 */
import { isRecord } from '@/shared/isRecord'
import { RESERVED_WORDS } from '@/shared/sql/reservedWords'
import { JOIN_CYCLE, QUERY_GRAPH_AGGREGATES, type QueryGraphIr } from './queryGraphIr'

type Check = (value: unknown) => boolean

const text: Check = (value) => typeof value === 'string'
const flag: Check = (value) => typeof value === 'boolean'
/**
 * Unlike the global isFinite it converts nothing, so "5" fails, as do NaN and the infinities.
 */
const number: Check = Number.isFinite
const among =
  (allowed: readonly unknown[]): Check =>
  (value) =>
    allowed.includes(value)
/**
 * Only undefined counts as absent: a null, which JSON can hold, goes on to the inner check and
 * fails there.
 */
const optional =
  (check: Check): Check =>
  (value) =>
    value === undefined || check(value)
const listOf =
  (check: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(check)
/**
 * Fields that aren't listed are ignored. A missing one reaches its check as undefined, so it fails
 * unless it is optional.
 */
const recordOf =
  (fields: Record<string, Check>): Check =>
  (value) =>
    isRecord(value) && Object.entries(fields).every(([name, check]) => check(value[name]))

/**
 * The compiler doesn't compare this with QueryGraphIr, so a field added there has to be added here
 * by hand. A paused graph fails, since only 'active' is allowed.
 */
const hasShape = recordOf({
  dialect: among(Object.keys(RESERVED_WORDS)),
  tables: listOf(
    recordOf({
      id: text,
      schema: text,
      name: text,
      alias: text,
      position: recordOf({ x: number, y: number }),
      selectedColumns: listOf(text),
      subquerySql: optional(text),
      derivedColumns: optional(listOf(text)),
    }),
  ),
  joins: listOf(
    recordOf({
      id: text,
      sourceTableId: text,
      sourceColumn: text,
      targetTableId: text,
      targetColumn: text,
      joinType: among(JOIN_CYCLE),
      extraOnConditions: optional(listOf(text)),
      cardinality: optional(text),
    }),
  ),
  columns: listOf(
    recordOf({
      id: text,
      tableId: optional(text),
      tableAlias: optional(text),
      expression: text,
      alias: optional(text),
      aggregate: among(QUERY_GRAPH_AGGREGATES),
      criteria: optional(text),
      sort: optional(among(['ASC', 'DESC'])),
      sortOrder: optional(number),
      show: flag,
    }),
  ),
  distinct: optional(flag),
  limit: optional(number),
  extraWhereClauses: optional(listOf(text)),
  havingClauses: optional(listOf(text)),
  visualSync: among(['active']),
})

const isGraph = (value: unknown): value is QueryGraphIr => hasShape(value)

/** Whether a stored graph, which may have come from any file, is whole and has a table to show. */
export const isDrawableGraph = (value: unknown): value is QueryGraphIr =>
  isGraph(value) &&
  value.tables.length > 0 &&
  [value.tables, value.joins, value.columns].every(
    (list) => new Set(list.map(({ id }) => id)).size === list.length,
  )
