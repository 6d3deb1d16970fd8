/*
 * Times how long the assistant's schema context takes to build from 2,000 made-up tables. The
 * catalog and the options are made once, outside the timed part, and `findShortest` receives a
 * function that times a single build.
 */
import { findShortest } from './findShortest.mjs'
import { importSource } from './importSource.mjs'

/**
 * Milliseconds to rank and write a catalog in which no two columns share a name.
 * @param {string} folder
 */
export const benchAssistant = async (folder) => {
  const { buildSchemaContext } = await importSource('src/backend/ai/buildSchemaContext.ts', folder)
  // Table and column numbers both go into each name, as in `Amount_7_1`, which makes 60,000
  // different column names.
  const tables = Array.from({ length: 2000 }, (_, table) => ({
    schema: 'dbo',
    name: `Ledger${table}`,
    fullName: `dbo.Ledger${table}`,
    kind: 'table',
    columns: Array.from({ length: 30 }, (_, column) => ({
      name: `Amount_${table}_${column}`,
      dataType: 'int',
    })),
    foreignKeys: [],
  }))
  const options = {
    promptHint: 'Show the ten customers with the highest fulfilled revenue, including their region',
    currentSql:
      'SELECT l.Amount_7_1, m.Amount_9_2 FROM dbo_Ledger7 l JOIN dbo.Ledger9 m ON l.Entry = m.Entry',
  }
  return findShortest(() => {
    const began = performance.now()
    buildSchemaContext({ tables, views: [] }, options)
    return performance.now() - began
  })
}
