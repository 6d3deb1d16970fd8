export type Comparison = '=' | '<>' | '<' | '<=' | '>' | '>='

/** Whether two values in this order, negative where the first is less, pass the comparison. */
export const HOLDS: Record<Comparison, (order: number) => boolean> = {
  '=': (order) => order === 0,
  '<>': (order) => order !== 0,
  '<': (order) => order < 0,
  '<=': (order) => order <= 0,
  '>': (order) => order > 0,
  '>=': (order) => order >= 0,
}
