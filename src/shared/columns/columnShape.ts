import type { ColumnFormat } from './columnFormat'

/** What all texts of a column have in common. */
export interface ColumnShape {
  /** Means the same to the database engine, which looks for rows that don't have it. */
  pattern: string
  /** Two if the texts can mean either, as "1.250" and "05/03/2024" do. */
  formats: [ColumnFormat, ColumnFormat?]
  /**
   * Whether it shows how the whole table is written. "Likely" counts only where nothing is sure, "semicolon" is
   * likely between semicolons, where people write decimal commas.
   */
  proof?: 'sure' | 'likely' | 'semicolon'
  /** Fits only the firsts of many months. */
  isMonthly?: true
}
