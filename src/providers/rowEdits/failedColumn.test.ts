/*
 * Checks which column is read from a failed write's error text. Without known columns, the first
 * pattern that matches decides, and the name comes back as the text spells it. With them, a name
 * counts only if the table has it and comes back in the table's spelling. Texts that fit no
 * pattern, as in other languages, then depend on the error number and the quoted pieces.
 */
import { expect, test } from 'vitest'
import { describeTestColumn } from '@/providers/testing/testColumn'
import { extractFailedColumnFromError } from './failedColumn'

// A key over two columns, as in (a, b)=(1, 2), points to no single column and gives undefined,
// while SQLite's list of Order Items.a and Order Items.b gives the first.
test.each([
  [
    `Cannot insert the value NULL into column 'Name', table 'shop.dbo.Orders'; column does not allow nulls. INSERT fails.`,
    'Name',
  ],
  [
    `The INSERT statement conflicted with the FOREIGN KEY constraint "FK_c". The conflict occurred in database "shop", table "dbo.Customers", column 'Id'.`,
    'Id',
  ],
  ['null value in column "name" of relation "orders" violates not-null constraint', 'name'],
  [
    'duplicate key value violates unique constraint "orders_pkey"\nDetail: Key (category_id)=(99) already exists.',
    'category_id',
  ],
  ['Detail: Key ("CategoryId")=(99) already exists.', 'CategoryId'],
  ['Detail: Key (a, b)=(1, 2) already exists.', undefined],
  ["Column 'name' cannot be null", 'name'],
  ["Field 'name' doesn't have a default value", 'name'],
  ['Unknown column `colour` in the field list', 'colour'],
  ["Incorrect integer value: 'n/a' for column `shop`.`people`.`age` at row 1", 'age'],
  ["Duplicate entry '5' for key 'people.age'", 'age'],
  ['NOT NULL constraint failed: Orders.Name', 'Name'],
  ['UNIQUE constraint failed: Order Items.a, Order Items.b', 'a'],
  ['ORA-01400: cannot insert NULL into ("SHOP"."ORDERS"."NAME")', 'NAME'],
  ['Cannot insert NULL into ("SHOP"."ORDERS"."NAME")', 'NAME'],
  ['FOREIGN KEY constraint failed', undefined],
  ['', undefined],
])('%s', (text, column) => {
  expect(extractFailedColumnFromError(text)).toBe(column)
})

// The text names Id first, but this table has no such column, so the search goes on to customerid
// in the Detail line.
test('of a known table only its own columns count, in its own spelling', () => {
  const columns = [describeTestColumn('CustomerId')]
  const text = `conflict in column 'Id'\nDetail: Key (customerid)=(5) is not present in table "customers".`
  expect(extractFailedColumnFromError(text, columns)).toBe('CustomerId')
  expect(extractFailedColumnFromError("conflict in column 'Id'", columns)).toBeUndefined()
})

test.each([
  "[Msg 515, Line 1] Der Wert NULL kann in die Spalte 'Name', Tabelle 'shop.dbo.Orders', nicht eingefügt werden.",
  "[Msg 515, Line 1] Impossible d'insérer la valeur NULL dans la colonne 'Name', table 'shop.dbo.Orders'.",
  "[Msg 515, Line 1] テーブル 'shop.dbo.Orders' の列 'Name' に値 NULL を挿入できません。",
  '[Code 23502] NULL-Wert in Spalte »Name« von Relation »Orders« verletzt Not-Null-Constraint',
  '[Code 23502] une valeur NULL viole la contrainte NOT NULL de la colonne « Name » dans la relation « Orders »',
  '[Code 23505] doppelter Schlüsselwert\nDetail: Schlüssel »("Name")=(id)« existiert bereits.',
  "[Code ER_BAD_NULL_ERROR] Feld 'Name' darf nicht NULL sein",
  "[Code ER_DATA_TOO_LONG] Datos demasiado largos para la columna 'Name' en la fila 1",
  'ORA-01400: Einfügen von NULL in ("SHOP"."ORDERS"."NAME") nicht möglich',
])('in any language: %s', (text) => {
  // With id known too, the text that holds ("Name")=(id) proves that the key's name is taken and
  // not its value.
  const columns = ['id', 'Name'].map((name) => describeTestColumn(name))
  expect(extractFailedColumnFromError(text, columns)).toBe('Name')
})

// The number ER_DUP_ENTRY doesn't allow a search of the quoted pieces, since its text quotes the
// duplicate value, which here equals a column's name.
test('a quoted value marks no column', () => {
  const text = "[Code ER_DUP_ENTRY] Doppelter Eintrag 'name' für Schlüssel 'PRIMARY'"
  expect(extractFailedColumnFromError(text, [describeTestColumn('name')])).toBeUndefined()
})
