/*
 * Gathers the request tables of all areas into one object, from which both the names and the types
 * of requests are derived. An area's key here is what `RequestTable.handle` takes as its first
 * argument, and its members are the names that handlers are given under. A new area has to be
 * entered here before it can have handlers.
 */
import type { RequestMember } from './request'
import { ai } from './requests/ai'
import { app } from './requests/app'
import { backgrounds } from './requests/backgrounds'
import { brandKit } from './requests/brandKit'
import { connections } from './requests/connections'
import { designer } from './requests/designer'
import { exports } from './requests/exports'
import { federation } from './requests/federation'
import { insights } from './requests/insights'
import { library } from './requests/library'
import { preferences } from './requests/preferences'
import { project } from './requests/project'
import { query } from './requests/query'
import { samples } from './requests/samples'
import { savedQueries } from './requests/savedQueries'
import { schema } from './requests/schema'
import { unsavedQueries } from './requests/unsavedQueries'
import { worksheets } from './requests/worksheets'

/** Everything that the page can ask, by area and member. `workbench` and the handlers both follow this table. */
export const REQUESTS = {
  app,
  preferences,
  connections,
  samples,
  schema,
  query,
  savedQueries,
  unsavedQueries,
  designer,
  ai,
  export: exports,
  insights,
  worksheets,
  project,
  library,
  backgrounds,
  brandKit,
  federation,
}

export type Area = keyof typeof REQUESTS

/**
 * Recovers the function type that `request` attached to a member. It exists for the compiler only,
 * so nothing checks at run time that a handler's arguments fit it.
 */
export type SignatureOf<M> = M extends RequestMember<infer F> ? F : never
