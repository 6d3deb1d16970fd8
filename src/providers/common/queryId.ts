/*
 * Keeps a given id untrimmed; a missing or blank one becomes a random UUID.
 */
import { randomUUID } from 'node:crypto'

export const makeQueryId = (queryId?: string): string => (queryId?.trim() ? queryId : randomUUID())
