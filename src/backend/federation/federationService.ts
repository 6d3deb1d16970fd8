/*
 * Keeps the open sandbox sessions in a map by session id and makes them usable both by session id
 * and, as a query source, by connection id. Creation runs through a queue and enters a session
 * only once its database is open. Calls that stage, refresh or remove a source look the session
 * up, let it do the work, then describe it afresh, so that the caller gets the catalog as it
 * stands after the change. Queries take a separate path that turns a closed session or a refused
 * statement into a result instead of an exception.
 */
import { randomUUID } from 'node:crypto'
import type { QuerySource } from '@/backend/data/routeConnection'
import { answerQuery } from '@/providers/common/answerQuery'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractFederationSessionId } from '@/shared/federation/federationConnectionId'
import type {
  FederationSessionSummary,
  FederationSessionUpdate,
  FederationSourceRequest,
  FederationStagingResult,
} from '@/shared/federation/federationSession'
import { FEDERATION_DEFAULTS } from '@/shared/federation/limits'
import { type SandboxOpenWarning, sanitizeSandboxId } from '@/shared/federation/savedSandbox'
import { describeOpenParameters } from '@/shared/sql/parameters/describeOpenParameters'
import { trimmed } from '@/shared/storedValues'
import type { FederationProviderLookup } from './fetchSource'
import type { FederationSession } from './session'
import { buildSessionCatalog } from './sessionCatalog'
import { validateFederationDuckDbSql } from './sqlGuard'

const { MAX_SESSIONS } = FEDERATION_DEFAULTS
const DEFAULT_QUERY_TIMEOUT_MS = 30_000

const sessionIdOf = (connectionId: string): string => extractFederationSessionId(connectionId) ?? ''

/**
 * Gives a refusal the shape of an answered query, so callers read its error as they would one from
 * the engine.
 */
const refuse = (request: QueryRequest, error: string): Promise<QueryResult> =>
  answerQuery(request, 'duckdb', async () => ({ resultSets: [], error }))

/** The open federation sessions. To the rest of the program each is a connection like any other. */
export class FederationService implements QuerySource {
  private readonly sessions = new Map<string, FederationSession>()
  private sessionCounter = 0
  private lastCreation: Promise<unknown> = Promise.resolve()

  constructor(private readonly lookup: FederationProviderLookup) {}

  /** If the preferred id has an open session, returns that one under the new name. */
  createSession(name?: string, preferredSessionId?: string): Promise<FederationSessionSummary> {
    // One after the other, or two could take the same id or the last place.
    const creation = this.lastCreation.then(() =>
      this.create(trimmed(name), sanitizeSandboxId(preferredSessionId) ?? randomUUID()),
    )
    // The queue must go on after a failed creation, or each later one would be rejected with the
    // same error. The caller still sees the failure through `creation`.
    this.lastCreation = creation.catch(() => {})
    return creation
  }

  /**
   * Leaves the sessions' last use as it is, unlike describeSession, which goes through
   * getActiveSession.
   */
  listSessions(): FederationSessionSummary[] {
    return Array.from(this.sessions.values(), (session) => session.toSummary())
  }

  describeSession(sessionId: string): FederationSessionUpdate {
    const session = this.getActiveSession(sessionId).toSummary()
    return { session, catalog: buildSessionCatalog(session) }
  }

  async addSource(request: FederationSourceRequest): Promise<FederationStagingResult> {
    // The session is looked up again after the wait. If it was closed while the source was
    // loading, describeSession throws and no result is returned.
    const source = await this.getActiveSession(request.sessionId).addSource(request)
    return { ...this.describeSession(request.sessionId), source }
  }

  async refreshSource(sessionId: string, sourceId: string): Promise<FederationStagingResult> {
    const source = await this.getActiveSession(sessionId).refreshSource(sourceId)
    return { ...this.describeSession(sessionId), source }
  }

  async removeSource(sessionId: string, sourceId: string): Promise<FederationSessionUpdate> {
    await this.getActiveSession(sessionId).removeSource(sourceId)
    return this.describeSession(sessionId)
  }

  /**
   * Replaces the whole list, so warnings from an earlier opening don't linger.
   */
  noteUnreached(sessionId: string, unreached: SandboxOpenWarning[]): void {
    this.getActiveSession(sessionId).unreached = unreached
  }

  async closeSession(sessionId: string): Promise<{ ok: boolean }> {
    const session = this.sessions.get(sessionId)
    // Out of the map before the database closes, so that no new request can find a session that is
    // shutting down. An error in closing is swallowed; `ok` only says whether the session existed.
    this.sessions.delete(sessionId)
    await session?.close().catch(() => {})
    return { ok: session !== undefined }
  }

  async closeAllSessions(): Promise<void> {
    await Promise.all(Array.from(this.sessions.keys(), (sessionId) => this.closeSession(sessionId)))
  }

  async getDialect(): Promise<SqlDialect> {
    return 'duckdb'
  }

  async getCatalog(connectionId: string): Promise<SchemaCatalog> {
    return this.describeSession(sessionIdOf(connectionId)).catalog
  }

  /** Never fails: what went wrong stands in the result. */
  executeQuery(request: QueryRequest): Promise<QueryResult> {
    const sessionId = sessionIdOf(request.connectionId)
    // Looked up directly and not through getActiveSession, which would throw where this method has
    // to answer with a result.
    const session = this.sessions.get(sessionId)
    if (!session) return refuse(request, `Federation session "${sessionId}" is closed or does not exist.`)
    const check = validateFederationDuckDbSql(request.sql)
    if (!check.ok) return refuse(request, check.error)
    // Comes after the guard, so a refused statement doesn't count as use.
    session.touch()
    return session.run(request, request.timeoutMs ?? DEFAULT_QUERY_TIMEOUT_MS)
  }

  /** No statement of a sandbox can change anything. */
  async readQuery(request: QueryRequest): Promise<QueryResult> {
    // Parameters without a value are reported here, before the statement goes through the session
    // lookup and the guard in executeQuery.
    const error = describeOpenParameters(request.sql, 'duckdb')
    return error ? refuse(request, error) : this.executeQuery(request)
  }

  async cancelQuery(connectionId: string, queryId: string): Promise<boolean> {
    // False also when the session is already gone.
    return this.sessions.get(sessionIdOf(connectionId))?.queries.cancel(queryId) ?? false
  }

  private async create(name: string, sessionId: string): Promise<FederationSessionSummary> {
    // Checked before the limit, so an open sandbox can be opened again even when all places are
    // taken. An empty name keeps the present one.
    const open = this.sessions.get(sessionId)
    if (open) {
      open.name = name || open.name
      open.touch()
      return open.toSummary()
    }
    // The count can't grow between this check and the entry in the map, because createSession lets
    // one creation run at a time.
    if (this.sessions.size >= MAX_SESSIONS) {
      throw new Error(
        `Maximum of ${MAX_SESSIONS} concurrent Cross-Source Federation sessions reached. Close an existing session first.`,
      )
    }
    // The engine is loaded with the first session.
    const { FederationSession } = await import('./session')
    // The counter covers named sessions too and doesn't fall when one closes: after one named
    // session, the first unnamed one is #2. It rises only after a successful opening, so a failed
    // one uses up no number.
    const title = name || `Federation Sandbox #${this.sessionCounter + 1}`
    const session = await FederationSession.open(sessionId, title, this.lookup)
    this.sessionCounter += 1
    this.sessions.set(sessionId, session)
    return session.toSummary()
  }

  /**
   * Each lookup counts as use of the session, even one that only describes it.
   */
  private getActiveSession(sessionId: string): FederationSession {
    const session = this.sessions.get(sessionId)
    if (!session) {
      throw new Error(
        `Federation session "${sessionId}" is not active or has been closed. Start a new sandbox session to continue.`,
      )
    }
    session.touch()
    return session
  }
}
