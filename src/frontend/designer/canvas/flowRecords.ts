import type { Edge, Node } from '@xyflow/react'
import { respell } from '@/shared/designer/hydrateWizardIrWithCatalog'
import type { QueryGraphJoin, QueryGraphTable } from '@/shared/designer/queryGraphIr'
import type { ShownColumn } from './cardColumns'

/** The canvas puts ids into selectors as they are, and names may hold any quote. */
export const toFlowId = encodeURIComponent
export const fromFlowId = decodeURIComponent

/** Where a join without columns meets a card. No column has this id. */
export const HEADER_HANDLE = ':header'

export type CardNode = Node<{ paneHeight: number }, 'tableCard'>

export type JoinLine = Edge<{ join: QueryGraphJoin; isReversed: boolean }, 'joinEdge'>

/** A line always leaves the left card on its right, so that it never runs behind the two it joins. */
export const toJoinLine = (
  join: QueryGraphJoin,
  tables: QueryGraphTable[],
  columnsOf: (table: QueryGraphTable) => ShownColumn[],
): JoinLine[] => {
  const endAt = (tableId: string, column: string) => {
    const table = tables.find(({ id }) => id === tableId)
    if (!table) return undefined
    const shownName = respell(
      column,
      columnsOf(table).map(({ name }) => name),
    )
    return {
      x: table.position.x,
      node: toFlowId(tableId),
      handle: column ? toFlowId(shownName) : HEADER_HANDLE,
    }
  }
  const source = endAt(join.sourceTableId, join.sourceColumn)
  const target = endAt(join.targetTableId, join.targetColumn)
  if (!source || !target) return []
  const isReversed = source.x > target.x
  const [left, right] = isReversed ? [target, source] : [source, target]
  return [
    {
      id: toFlowId(join.id),
      type: 'joinEdge',
      source: left.node,
      sourceHandle: left.handle,
      target: right.node,
      targetHandle: right.handle,
      selectable: false,
      data: { join, isReversed },
    },
  ]
}
