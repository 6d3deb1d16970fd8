import type { FieldPacket } from 'mysql2'

/** The type numbers of the protocol. Texts and binary values share theirs. */
const TYPE_NAMES = new Map([
  [0, 'decimal'],
  [1, 'tinyint'],
  [2, 'smallint'],
  [3, 'int'],
  [4, 'float'],
  [5, 'double'],
  [7, 'timestamp'],
  [8, 'bigint'],
  [9, 'mediumint'],
  [10, 'date'],
  [11, 'time'],
  [12, 'datetime'],
  [13, 'year'],
  [16, 'bit'],
  [242, 'vector'],
  [245, 'json'],
  [246, 'decimal'],
  [252, 'text'],
  [254, 'char'],
  [255, 'geometry'],
])

const BINARY_NAMES = new Map([
  ['text', 'blob'],
  ['char', 'binary'],
  ['varchar', 'varbinary'],
])

const BINARY_CHARACTER_SET = 63
const ENUM = 256
const SET = 2048

/** The name that the catalog gives the type, without its size. */
export const nameType = ({
  columnType = -1,
  characterSet,
  flags,
  extendedTypeName,
  extendedFormat,
}: FieldPacket): string => {
  const has = (flag: number) => typeof flags === 'number' && (flags & flag) !== 0
  // MariaDB names its own types here, whose values it sends as texts.
  const extendedName = extendedTypeName ?? extendedFormat
  if (extendedName) return extendedName
  if (has(ENUM)) return 'enum'
  if (has(SET)) return 'set'
  const name = TYPE_NAMES.get(columnType) ?? 'varchar'
  if (characterSet === BINARY_CHARACTER_SET) return BINARY_NAMES.get(name) ?? name
  return name
}
