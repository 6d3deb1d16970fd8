/** What a query called "Report.sql" is offered to be saved, copied or charted as. */
export const withoutSqlSuffix = (title: string): string => title.replace(/\.sql$/i, '')
