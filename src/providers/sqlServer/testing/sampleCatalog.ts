/*
 * Plays the catalog of a small shop database to a client that reads the schema. Seven result sets
 * hold tables, columns, primary keys, foreign keys, indexes, routines and triggers, and they go
 * out together as one answer. Rows are plain arrays matched to columns by position, so a column
 * added to a type map needs a value at the same place in each row.
 */
import { rowsOf } from './answers'
import type { Script } from './startTdsServer'
import type { AnswerPart } from './tdsTokens'
import type { TDS_TYPES } from './tdsTypes'

type ColumnTypes = Record<string, keyof typeof TDS_TYPES>

/**
 * Spread into the type maps below. The place of the spread matters, since key order is column
 * order: the foreign keys put FK_NAME before it.
 */
const ofTable: ColumnTypes = { TABLE_SCHEMA: 'nvarchar', TABLE_NAME: 'nvarchar' }

/**
 * Builds rows for the second result set, in the order of its type map. 'Name' as the first column
 * of 'Late' becomes dbo, Late, Name, nvarchar, YES, (NULL), 50, null, null, 1, 0, 0.
 */
const describeColumns = (table: string, columns: [name: string, type: string, isComputed?: boolean][]) =>
  columns.map(([name, type, isComputed = false], index) => {
    // The name alone decides: a column called 'Id' is an identity, not nullable and without a
    // default. The flags are turned into 0 or 1 because the bit writer passes values through
    // BigInt, which throws on the text 'true'.
    const isKey = name === 'Id'
    const isText = type === 'nvarchar'
    return [
      ...['dbo', table, name, type, isKey ? 'NO' : 'YES', isKey ? null : '(NULL)'],
      ...[
        isText ? 50 : null,
        isText ? null : 10,
        isText ? null : 0,
        index + 1,
        Number(isKey),
        Number(isComputed),
      ],
    ]
  })

/** In the order in which the provider asks. */
const PARTS: AnswerPart[] = [
  rowsOf(
    { ...ofTable, TABLE_TYPE: 'nvarchar', ROW_COUNT: 'bigint' },
    ['dbo', 'Customers', 'BASE TABLE', 3],
    ['dbo', 'Late', 'VIEW', 0],
    ['dbo', 'Orders', 'BASE TABLE', 5_000_000_000],
  ),
  rowsOf(
    {
      ...ofTable,
      COLUMN_NAME: 'nvarchar',
      DATA_TYPE: 'nvarchar',
      IS_NULLABLE: 'nvarchar',
      COLUMN_DEFAULT: 'nvarchar',
      CHARACTER_MAXIMUM_LENGTH: 'int',
      NUMERIC_PRECISION: 'int',
      NUMERIC_SCALE: 'int',
      ORDINAL_POSITION: 'int',
      IS_IDENTITY: 'bit',
      IS_COMPUTED: 'bit',
    },
    ...describeColumns('Customers', [['Id', 'int']]),
    ...describeColumns('Late', [['Name', 'nvarchar']]),
    ...describeColumns('Orders', [
      ['Id', 'int'],
      ['Customer', 'int'],
      ['Name', 'nvarchar'],
      ['Note', 'nvarchar'],
      ['Placed', 'datetime'],
      ['Weight', 'float'],
      ['Price', 'money'],
      ['Share', 'decimal'],
      ['Paid', 'bit'],
      ['Version', 'timestamp', true],
    ]),
  ),
  rowsOf({ ...ofTable, COLUMN_NAME: 'nvarchar' }, ['dbo', 'Customers', 'Id'], ['dbo', 'Orders', 'Id']),
  rowsOf(
    {
      FK_NAME: 'nvarchar',
      ...ofTable,
      COLUMN_NAME: 'nvarchar',
      REF_SCHEMA: 'nvarchar',
      REF_TABLE: 'nvarchar',
      REF_COLUMN: 'nvarchar',
    },
    ['FK_Customer', 'dbo', 'Orders', 'Customer', 'dbo', 'Customers', 'Id'],
  ),
  rowsOf(
    {
      ...ofTable,
      INDEX_NAME: 'nvarchar',
      IS_UNIQUE: 'bit',
      IS_PRIMARY: 'bit',
      INDEX_TYPE: 'nvarchar',
      COLUMN_NAME: 'nvarchar',
    },
    ['dbo', 'Orders', 'IX_Placed', 0, 0, 'NONCLUSTERED', 'Placed'],
    ['dbo', 'Orders', 'IX_Placed', 0, 0, 'NONCLUSTERED', 'Customer'],
    ['dbo', 'Orders', 'PK_Orders', 1, 1, 'CLUSTERED', 'Id'],
  ),
  rowsOf(
    {
      ROUTINE_SCHEMA: 'nvarchar',
      ROUTINE_NAME: 'nvarchar',
      ROUTINE_TYPE: 'nvarchar',
      ROUTINE_DEFINITION: 'nvarchar',
    },
    ['Sales', 'Total', 'FUNCTION', 'CREATE FUNCTION Sales.Total …'],
    ['dbo', 'Archive', 'PROCEDURE', null],
  ),
  rowsOf({ TRIGGER_SCHEMA: 'nvarchar', TRIGGER_NAME: 'nvarchar', DEFINITION: 'nvarchar' }, [
    'audit',
    'Watch',
    'CREATE TRIGGER audit.Watch …',
  ]),
]

/**
 * One mention of sys.objects brings the whole list, so the client is expected to ask for
 * everything in a single batch. For other texts the result is undefined, which the server treats
 * as an empty answer.
 */
export const answerCatalog: Script = ({ sql }) => (sql.includes('sys.objects') ? PARTS : undefined)
