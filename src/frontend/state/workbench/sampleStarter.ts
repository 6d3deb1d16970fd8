/*
 * Supplies the SQL text that a sample begins with and finds a place for it among the SQL tabs. One
 * sample has a fixed text; for the others it is made from the pack name and the first table of the
 * catalog. withStarter returns the changed part of the state and leaves storing it to the caller.
 */
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { formatTableReference } from '@/shared/sql/identifiers'
import { INITIAL_SQL_TAB, newSqlTab, type SqlTab, workspaceTabFor } from './sql/sqlTab'
import type { WorkbenchState } from './workbenchState'

/** The SQL text that a sample begins with. */
export type SampleStarter = Pick<SqlTab, 'title' | 'sql'>

export const ZOZORUD_STARTER: SampleStarter = {
  title: 'Q4_Top_Customers',
  sql: `SELECT
  c.CompanyName,
  c.Region,
  COUNT(DISTINCT o.OrderID) AS OrderCount,
  ROUND(SUM(oi.Quantity * oi.UnitPrice), 2) AS TotalRevenue
FROM Customers c
INNER JOIN Orders o ON c.CustomerID = o.CustomerID
INNER JOIN OrderItems oi ON o.OrderID = oi.OrderID
WHERE o.Status = 'Fulfilled'
GROUP BY c.CompanyName, c.Region
ORDER BY TotalRevenue DESC
LIMIT 10;`,
}

/**
 * "Meridian Bank" gives Meridian_Bank_Query, and several spaces in a row give one underscore. A
 * catalog without tables gives an empty text.
 */
export const starterOf = (packName: string, { tables: [table], dialect }: SchemaCatalog): SampleStarter => ({
  title: `${packName.replace(/\s+/g, '_')}_Query`,
  sql: table ? `SELECT *\nFROM ${formatTableReference(table, dialect)}\nLIMIT 100;` : '',
})

/**
 * A clean text isn't enough. A saved query or a connection of its own makes the tab the user's,
 * and a running query would deliver its result beside a text it doesn't belong to.
 */
const isUntouched = ({ dirty, running, savedQueryId, connectionId }: SqlTab) =>
  !dirty && !running && savedQueryId === undefined && connectionId === undefined

/** The first SQL tab takes the starter, unless the user has made it his own. */
export const withStarter = (
  { sqlTabs, workspaceTabs }: WorkbenchState,
  starter: SampleStarter,
): Partial<WorkbenchState> => {
  const [first] = sqlTabs
  const isTaken = first !== undefined && isUntouched(first)
  // Starting from the initial tab clears what an earlier query left behind. The id stays, so
  // whatever refers to this tab still finds it.
  const sqlTab = isTaken
    ? { ...INITIAL_SQL_TAB, id: first.id, ...starter }
    : newSqlTab(starter.title, starter.sql)
  // The only SQL text needs no tab: the SQL view shows it anyway.
  const isAlone = workspaceTabs.every(({ kind }) => kind !== 'sql')
  // The lists are copied rather than changed in place, as the store's current state still holds
  // them.
  return {
    sqlTabs: isTaken ? sqlTabs.with(0, sqlTab) : [...sqlTabs, sqlTab],
    activeSqlTabId: sqlTab.id,
    workspaceTabs: isAlone ? workspaceTabs : [...workspaceTabs, workspaceTabFor(sqlTab)],
  }
}
