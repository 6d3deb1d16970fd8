/*
 * Puts the outcome of a refresh into the text and tone of a toast. The first line says what was
 * refreshed or couldn't be read, a line for each kind of loss follows, and a note on truncation
 * comes last.
 */
import type { RefreshOutcome } from '@/frontend/worksheets/actions/refreshSourceData'
import { formatCount, formatCountOf, plural } from '@/shared/counts'
import { colIndexToLetter } from '@/shared/worksheets/references'

type Refreshed = Extract<RefreshOutcome, { kind: 'refreshed' }>

/** What the refresh couldn't update or move along, so that nobody trusts it blindly. */
const describeLosses = (refreshed: Refreshed) => {
  const { removedColumns, restoredCells, goneRows, leftBehind, uncertain, truncated } = refreshed
  const names = removedColumns.map((name) => `"${name}"`).join(', ')
  // Picks the words for one or several columns together, so that noun, verb and pronoun agree.
  const [column, are, their] =
    removedColumns.length === 1 ? ['column', 'is', 'its'] : ['columns', 'are', 'their']
  // After a truncated read a row may still exist beyond the part that was read, so the text claims
  // no more than that.
  const place = truncated ? 'among the rows that were read' : 'at the source'
  const letters = leftBehind.map(colIndexToLetter).join(', ')
  const uncertainLetters = uncertain.map(colIndexToLetter).join(', ')
  // A count of 0, an empty list joined to '' and absent goneRows are all falsy, so filter(Boolean)
  // drops their lines. The length of the result is thus the number of kinds of loss.
  return [
    restoredCells &&
      `${formatCountOf(restoredCells, 'cell')} changed here ${plural(restoredCells, 'shows', 'show')} the source's value again. Undo brings the changes back.`,
    names && `The ${column} ${names} ${are} gone at the source: ${their} last values stay.`,
    goneRows &&
      `${formatCountOf(goneRows.count, 'row')} that notes or formulas need ${plural(goneRows.count, 'was', 'were')} not found again ${place}. The sheet "${goneRows.sheetName}" keeps ${plural(goneRows.count, 'it until it returns', 'them until they return')}.`,
    letters && `Rows have moved. What was typed beyond a blank column (${letters}) stayed where it was.`,
    uncertainLetters &&
      `Rows are new or have moved: formulas in ${uncertainLetters} may be missing or read the wrong cells.`,
  ].filter(Boolean)
}

export const describeRefresh = (outcome: Refreshed): { text: string; tone: 'success' | 'info' } => {
  const losses = describeLosses(outcome)
  const lines = [
    outcome.unread ?? `Refreshed snapshot (${formatCount(outcome.rowCount)} rows) — formulas recalculated`,
    ...losses,
    ...(outcome.truncated ? ['The source holds more rows than the snapshot.'] : []),
  ]
  // Judged by the losses and not by the lines: a truncated refresh that lost nothing has two lines
  // and is still a success.
  return { text: lines.join('\n'), tone: outcome.unread || losses.length > 0 ? 'info' : 'success' }
}
