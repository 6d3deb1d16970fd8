/** CSV, Excel and Access files and federation sessions speak `duckdb`. */
export type SqlDialect = 'tsql' | 'postgres' | 'mysql' | 'oracle' | 'sqlite' | 'duckdb'
