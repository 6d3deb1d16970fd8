/** The name suggested when a query called "Report.sql" is saved, copied or charted. */
export const withoutSqlSuffix = (title: string): string => title.replace(/\.sql$/i, '')
