import type { Edge, Node } from '@xyflow/react'
import { respell } from '@/shared/designer/hydrateWizardIrWithCatalog'
import type { QueryGraphJoin } from '@/shared/designer/queryGraphIr'
import { type Box, type Detour, findDetour } from './canvasGeometry'

/** The canvas puts ids into selectors as they are, and names may hold any quote. */
export const toFlowId = encodeURIComponent
export const fromFlowId = decodeURIComponent

/** Where a join without columns meets a card. No column has this id. */
export const HEADER_HANDLE = ':header'

export type CardNode = Node<{ paneHeight: number }, 'tableCard'>

export type JoinLine = Edge<{ join: QueryGraphJoin; isReversed: boolean; detour?: Detour }, 'joinEdge'>

export interface PlacedCard extends Box {
  tableId: string
  columnNames: string[]
}

/** Room for a line's pill. */
const LANE_HEIGHT = 24

/** A line always leaves the left card on its right, so that it never runs behind the two it joins. */
export const drawJoinLines = (joins: QueryGraphJoin[], cards: PlacedCard[]): JoinLine[] => {
  const endAt = (tableId: string, column: string) => {
    const card = cards.find((candidate) => candidate.tableId === tableId)
    return card && { card, handle: column ? toFlowId(respell(column, card.columnNames)) : HEADER_HANDLE }
  }
  const lanes: Detour[] = []
  const takeLane = (wanted: Detour): Detour => {
    const crossed = lanes.filter(({ left, right }) => left < wanted.right && right > wanted.left)
    const lane = { ...wanted, y: Math.max(wanted.y, ...crossed.map(({ y }) => y + LANE_HEIGHT)) }
    lanes.push(lane)
    return lane
  }
  return joins.flatMap((join): JoinLine[] => {
    const source = endAt(join.sourceTableId, join.sourceColumn)
    const target = endAt(join.targetTableId, join.targetColumn)
    if (!source || !target) return []
    const isReversed = source.card.x > target.card.x
    const [left, right] = isReversed ? [target, source] : [source, target]
    const detour = findDetour(left.card, right.card, cards)
    return [
      {
        id: toFlowId(join.id),
        type: 'joinEdge',
        source: toFlowId(left.card.tableId),
        sourceHandle: left.handle,
        target: toFlowId(right.card.tableId),
        targetHandle: right.handle,
        selectable: false,
        data: { join, isReversed, detour: detour && takeLane(detour) },
      },
    ]
  })
}
