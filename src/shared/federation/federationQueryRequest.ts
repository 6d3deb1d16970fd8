export interface FederationQueryRequest {
  sessionId: string
  sql: string
  maxRows?: number
  page?: number
  pageSize?: number
  timeoutMs?: number
  queryId?: string
}
