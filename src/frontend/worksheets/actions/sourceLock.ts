/*
 * Tells which block of a sheet is filled from a source, whether it is closed to changes, and
 * whether a planned change would touch it. `lockedBlock` and `awaitedBlock` give the block or
 * undefined, and the predicates take that result as it is and answer false for undefined, so
 * callers need no check of their own. Ends of blocks and bands are inclusive.
 */
import { showToast } from '@/frontend/shell/toasts'
import {
  type CellCoord,
  type CellRange,
  doRangesOverlap,
  isCoordInRange,
} from '@/shared/worksheets/cellRange'
import { findScene, type Scene, updateSession } from './scene'

/** The block that must stay as it is: the source's, while the lock is on. */
export const lockedBlock = ({ sheet, session }: Scene): CellRange | undefined =>
  session.sourceLocked ? sheet.sourceBinding : undefined

/** The block that new rows are about to replace, with all that is changed in it until then. */
export const awaitedBlock = ({ sheet, session }: Scene): CellRange | undefined =>
  session.refreshing === sheet.id ? sheet.sourceBinding : undefined

export const refuseWhileRefreshing = (): void =>
  showToast('Source cells are being refreshed — change them when the new rows are there')

type Block = CellRange | undefined

export const isCoordInsideSource = (block: Block, coord: CellCoord): boolean =>
  block !== undefined && isCoordInRange(coord, block)

export const doesRowBandOverlapSource = (block: Block, startRow: number, endRow: number): boolean =>
  block !== undefined && startRow <= block.endRow && endRow >= block.startRow

export const doesColBandOverlapSource = (block: Block, startCol: number, endCol: number): boolean =>
  block !== undefined && startCol <= block.endCol && endCol >= block.startCol

export const isRangeOverlappingSource = (block: Block, range: CellRange): boolean =>
  block !== undefined && doRangesOverlap(block, range)

/**
 * Inserting at the first row pushes the block down whole, and inserting after the last leaves it
 * alone. For rows 0 to 10, only 1 to 10 split it.
 */
export const doesInsertRowSplitSource = (block: Block, atRow: number): boolean =>
  block !== undefined && block.startRow < atRow && atRow <= block.endRow

/**
 * The same rule for columns: a block in columns 0 to 1 is split at 1, but not at 0 or 2.
 */
export const doesInsertColSplitSource = (block: Block, atCol: number): boolean =>
  block !== undefined && block.startCol < atCol && atCol <= block.endCol

/**
 * A flag that is not set yet counts as off, so the first toggle locks.
 */
export const toggleSourceLock = (id: string): void =>
  updateSession(id, { sourceLocked: !findScene(id)?.session.sourceLocked })
