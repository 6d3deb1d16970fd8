/*
 * Turns the saved queries and insights of a payload into encoded JSON and back, while the other
 * members pass through as they are. Code in between can hand the lists on without parsing them.
 */
import { encodeJson, readPieces } from '@/backend/worksheets/readWritten'
import type { SealedWorkbook } from '@/backend/worksheets/sealedWorkbook'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { Written } from '@/shared/writtenJson'
import type { ProjectPayload } from './projectDocument'

interface Lists {
  savedQueries: SavedQuery[]
  insights: InsightRecord[]
}

/**
 * Derived from Lists, so a list added there fails to compile until sealLists encodes it.
 */
type SealedLists = { [Name in keyof Lists]: Written<Lists[Name]> }

/** As the program passes it between its stores and the threads: it reads neither the lists, nor the cells. */
export type SealedPayload = Omit<ProjectPayload<SealedWorkbook>, keyof Lists> & SealedLists

/**
 * Each list becomes a single piece, and the content given is left unchanged.
 */
export const sealLists = <Content extends Lists>(
  content: Content,
): Omit<Content, keyof Lists> & SealedLists => ({
  ...content,
  savedQueries: [encodeJson(content.savedQueries)],
  insights: [encodeJson(content.insights)],
})

/**
 * The workbooks stay sealed; only the two lists are read.
 */
export const unsealLists = (payload: SealedPayload): ProjectPayload<SealedWorkbook> => ({
  ...payload,
  savedQueries: readPieces(payload.savedQueries),
  insights: readPieces(payload.insights),
})
