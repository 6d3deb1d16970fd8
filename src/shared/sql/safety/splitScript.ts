const GO_LINE = /^[^\S\r\n]*GO(?:[^\S\r\n]+\d+)?[^\S\r\n]*$/im
const TRY_BLOCK = /\bBEGIN\s+TRY\b/i

/** SQL Server's batches and TRY blocks, which the SQL parser can't read. */
export const isBatchScript = (strippedSql: string): boolean =>
  GO_LINE.test(strippedSql) || TRY_BLOCK.test(strippedSql)

/** The statements of a text without comments and texts, cut at GO lines and semicolons. */
export const splitStatementsFallback = (strippedSql: string): string[] =>
  strippedSql
    .split(GO_LINE)
    .flatMap((batch) => batch.split(';'))
    .map((statement) => statement.trim())
    .filter((statement) => statement !== '')
