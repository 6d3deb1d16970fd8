/** Modes, alone or in groups, in which the server reads texts or names differently than we write them. */
const FOREIGN_MODES = [
  'ANSI_QUOTES',
  'NO_BACKSLASH_ESCAPES',
  'ANSI',
  'DB2',
  'MAXDB',
  'MSSQL',
  'ORACLE',
  'POSTGRESQL',
]

const otherModes = FOREIGN_MODES.reduce(
  (modes, name) => `REPLACE(${modes}, ',${name},', ',')`,
  "CONCAT(',', @@sql_mode, ',')",
)

/** Lets the session read backslashes and double quotes as our literals and the guard do. */
export const READ_TEXTS_AS_WRITTEN = `SET sql_mode = TRIM(BOTH ',' FROM ${otherModes})`
