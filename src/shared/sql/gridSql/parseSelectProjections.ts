import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import type { ResultColumn } from '@/shared/data/queryResult'
import { sameName } from '@/shared/sql/sameName'
import type { SqlToken } from '@/shared/sql/tokenizer/tokenizeSql'
import { type Projection, readSelectItems, type SelectItem } from './selectItems'

/** Whether a result column is the item's own: `id`, or `id_2` where the name was taken. */
const isNameOf = (column: ResultColumn | undefined, name: string): boolean =>
  column !== undefined &&
  sameName(column.name.slice(0, name.length), name) &&
  /^(_\d+)?$/.test(column.name.slice(name.length))

/**
 * The result's own column for each item, counted from the start up to a `*` and from the end behind
 * it. Nothing when the columns can't be those of this list.
 */
const matchColumns = (
  items: SelectItem[],
  columns: ResultColumn[],
): (ResultColumn | undefined)[] | undefined => {
  const firstStar = items.findIndex(({ kind }) => kind === 'star')
  const lastStar = items.findLastIndex(({ kind }) => kind === 'star')
  if (firstStar < 0 && columns.length !== items.length) return undefined
  const isBetweenStars = (index: number) => index >= firstStar && index <= lastStar
  const matched = items.map((_, index) => {
    if (isBetweenStars(index)) return undefined
    return columns[index < firstStar ? index : columns.length - items.length + index]
  })
  const isMatch = items.every(
    (item, index) => item.kind !== 'named' || isBetweenStars(index) || isNameOf(matched[index], item.name),
  )
  return isMatch ? matched : undefined
}

/** The expressions of a select list, found by the names of the result's columns. */
export const parseSelectProjections = (
  sql: string,
  tokens: SqlToken[],
  selectIdx: number,
  fromIdx: number,
  columns: ResultColumn[],
): ((columnName: string) => Projection | undefined) => {
  const items = readSelectItems(sql, tokens, selectIdx, fromIdx)
  const matched = matchColumns(items, columns)
  // If the columns don't fit the list, their names are guessed by the rule that results follow.
  const names = matched
    ? matched.map((column) => column?.name)
    : disambiguateColumnNames(items.map((item) => (item.kind === 'named' ? item.name.toLowerCase() : '')))
  const byName = new Map<string, Projection>()
  items.forEach((item, index) => {
    const name = names[index]
    if (name === undefined || item.kind === 'star') return
    if (matched || item.kind === 'named') byName.set(name, item)
  })
  return (columnName) => byName.get(matched ? columnName : columnName.toLowerCase())
}
