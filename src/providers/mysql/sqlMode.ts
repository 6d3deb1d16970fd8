/** Modes in which a text or a name would be read otherwise than this program writes it, alone or with others. */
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
