import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'

/** A column without a heading is named after its place. DuckDB takes names for the same that differ only in letter case. */
export const nameDuckDbColumns = (headings: readonly string[]): string[] =>
  disambiguateColumnNames(
    headings.map((heading, index) => heading.trim() || `Column_${index + 1}`),
    (name) => name.toLowerCase(),
  )
