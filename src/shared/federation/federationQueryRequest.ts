/*
 * A query request that names a session instead of a connection.
 */
import type { QueryRequest } from '@/shared/data/queryRequest'

export interface FederationQueryRequest extends Omit<QueryRequest, 'connectionId'> {
  sessionId: string
}
