import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { INITIAL_SQL_TAB, type SqlTab } from './sqlTab'
import { nextSqlTabNumber } from './tabIds'
import type { SqlState } from './workbenchState'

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

export const starterOf = (packName: string, { tables: [table] }: SchemaCatalog): SampleStarter => ({
  title: `${packName.replace(/\s+/g, '_')}_Query`,
  sql: table ? `SELECT *\nFROM ${table.fullName}\nLIMIT 100;` : '',
})

const isUntouched = ({ dirty, savedQueryId, connectionId }: SqlTab) =>
  !dirty && savedQueryId === undefined && connectionId === undefined

/** The first SQL tab takes the starter, unless the user has made it his own. */
export const withStarter = (
  { sqlTabs }: SqlState,
  starter: SampleStarter,
): Pick<SqlState, 'sqlTabs'> & Partial<SqlState> => {
  const [first, ...others] = sqlTabs
  if (first && isUntouched(first)) return { sqlTabs: [{ ...first, ...starter }, ...others] }
  const added = { ...INITIAL_SQL_TAB, ...starter, id: `tab-${nextSqlTabNumber()}` }
  return { sqlTabs: [...sqlTabs, added], activeSqlTabId: added.id }
}
