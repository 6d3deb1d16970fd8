export interface SqlSafetyAnalysis {
  safe: boolean
  requiresConfirmation: boolean
  /** The highest among the findings. */
  severity: 'safe' | 'caution' | 'destructive' | 'blocked'
  statementCount: number
  findings: SqlSafetyFinding[]
  /** `lexer_fallback`: the SQL couldn't be parsed and was judged by its text. */
  parserUsed: 'ast' | 'lexer_fallback'
  summary: string
}

export interface SqlSafetyFinding {
  code:
    | 'DROP_STATEMENT'
    | 'TRUNCATE_STATEMENT'
    | 'DELETE_WITHOUT_WHERE'
    | 'UPDATE_WITHOUT_WHERE'
    | 'TAUTOLOGICAL_WHERE'
    | 'ALTER_SCHEMA'
    | 'MULTI_STATEMENT_DESTRUCTIVE'
    | 'UNPARSEABLE_FALLBACK'
  severity: 'caution' | 'destructive'
  statementType: 'DROP' | 'TRUNCATE' | 'DELETE' | 'UPDATE' | 'ALTER' | 'MERGE' | 'BATCH' | 'UNKNOWN'
  message: string
  /** The start of the statement, without its comments and long literals. */
  snippet?: string
}
