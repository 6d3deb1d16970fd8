/**
 * Holds the message for each reason to pause, and the error that carries a reason out of nested
 * readers. Code throws a Pause with a key, and the matching text becomes the error's message,
 * which parseSqlToIr puts into the paused graph.
 */
export const PAUSE_REASONS = {
  batches: 'Multi-batch GO scripts pause visual sync. Edit in the SQL Editor.',
  procedural:
    'Procedural SQL scripts (DECLARE / SET / temp tables) pause visual sync. Edit in the SQL Editor.',
  apply: 'CROSS APPLY / OUTER APPLY queries pause visual sync. Edit in the SQL Editor.',
  pivot: 'PIVOT / UNPIVOT queries pause visual sync. Edit in the SQL Editor.',
  syntax: 'SQL syntax is not supported by the visual designer (or contains syntax errors).',
  statements: 'Multi-statement SQL batches cannot be represented in the visual designer.',
  notSelect: 'Only SELECT queries can be edited in the visual designer.',
  with: 'Common Table Expressions (WITH / CTEs) pause visual sync.',
  setOperation: 'UNION / INTERSECT / EXCEPT queries pause visual sync.',
  windowClause: 'Window functions (OVER / WINDOW) pause visual sync.',
  windowFunction: 'Window functions (OVER) pause visual sync. Edit in the SQL Editor.',
  subquery: 'Subqueries pause visual sync. Edit in the SQL Editor.',
  noFrom: 'SELECT without a FROM table pauses visual sync.',
  onlyDerived: 'Subqueries in FROM clause pause visual sync.',
  complex: 'Complex SQL syntax pauses visual sync. Edit in the SQL Editor.',
} as const

/**
 * Taken from the keys, so a new entry above is at once a valid reason.
 */
export type PauseReason = keyof typeof PAUSE_REASONS

/** Ends the reading of a statement that the graph can't stand for. */
export class Pause extends Error {
  /**
   * Kept beside the message so that handlers can tell `syntax`, which may be retried or kept as
   * typed, from reasons that must end the reading.
   */
  readonly reason: PauseReason

  constructor(reason: PauseReason) {
    super(PAUSE_REASONS[reason])
    this.reason = reason
  }
}
