/*
 * Stores the recipes of sandboxes, meaning their names and sources but no rows, in one JSON file.
 * Saving cleans the input, merges it with what is stored under the id and writes through put,
 * which touchLastOpened uses as well. The methods are synchronous, so no other call can come
 * between reading a recipe and writing it back.
 */
import { randomUUID } from 'node:crypto'
import { JsonFile } from '@/backend/stores/jsonFile'
import { newestFirst } from '@/backend/stores/newestFirst'
import { isAliasTaken, sanitizeFederationAlias } from '@/shared/federation/aliases'
import { nameOfSource, toFederationSource } from '@/shared/federation/federationSource'
import { clampRowBudget, FEDERATION_DEFAULTS } from '@/shared/federation/limits'
import {
  type SavedSandbox,
  type SavedSandboxInput,
  type SavedSandboxSource,
  sanitizeSandboxId,
} from '@/shared/federation/savedSandbox'
import { isRecord } from '@/shared/isRecord'
import { trimmed, withoutAbsent } from '@/shared/storedValues'

/**
 * Looks only at the fields without which a recipe can't be listed or opened. An entry that fails
 * is dropped alone, and the rest of the file is still used.
 */
const isSandbox = (entry: unknown): entry is SavedSandbox =>
  isRecord(entry) &&
  typeof entry.id === 'string' &&
  typeof entry.name === 'string' &&
  Array.isArray(entry.sources)

const sanitizeSource = (candidate: SavedSandboxInput['sources'][number]): SavedSandboxSource | undefined => {
  const source = toFederationSource(candidate.source)
  const hasSql = 'savedQuerySql' in candidate.source && trimmed(candidate.source.savedQuerySql) !== ''
  // A table needs its name; a saved query needs either an id or SQL of its own. Undefined tells
  // save to skip the source.
  const isNamed = source.kind === 'table' ? source.tableName : source.savedQueryId || hasSql
  if (!source.connectionId || !isNamed) return undefined
  // An empty alias is made from the source's name: table `a b` gives `a_b`.
  return withoutAbsent({
    alias: sanitizeFederationAlias(candidate.alias || nameOfSource(source)),
    rowBudget: clampRowBudget(candidate.rowBudget),
    source,
    connectionName: trimmed(candidate.connectionName) || undefined,
    engineType: candidate.engineType,
    environment: candidate.environment,
  })
}

/** The recipes of the user's sandboxes. */
export class SavedSandboxStore {
  private readonly file = new JsonFile<{ version: 1; sandboxes: SavedSandbox[] }>(
    'federation-sandboxes.json',
    {
      empty: () => ({ version: 1, sandboxes: [] }),
      parse: (json) =>
        isRecord(json) && Array.isArray(json.sandboxes)
          ? { version: 1, sandboxes: json.sandboxes.filter(isSandbox) }
          : null,
    },
  )

  /** The one opened last comes first. */
  list(): SavedSandbox[] {
    // An entry without a last opening is ranked by its last save.
    return newestFirst(this.file.read().sandboxes, (sandbox) => sandbox.lastOpenedAt || sandbox.updatedAt)
  }

  get(id: string): SavedSandbox | null {
    return this.file.read().sandboxes.find((sandbox) => sandbox.id === id) ?? null
  }

  save(input: SavedSandboxInput): SavedSandbox {
    const name = trimmed(input.name).slice(0, 120)
    if (!name) throw new Error('Sandbox name is required.')
    // The order matters: aliases are compared in their cleaned form, the first of two equal ones
    // stays, and the cut comes last so that dropped sources take up no place.
    const sources = input.sources
      .flatMap((candidate) => sanitizeSource(candidate) ?? [])
      .filter(({ alias }, index, all) => !isAliasTaken(alias, all.slice(0, index)))
      .slice(0, FEDERATION_DEFAULTS.MAX_SOURCES_PER_SESSION)
    if (sources.length === 0) throw new Error('Stage at least one valid source before saving this sandbox.')

    // An id that is missing or not accepted leads to a new recipe. The twelve characters are eight
    // hex digits, a hyphen and three more digits.
    const id = sanitizeSandboxId(input.id) ?? `sbx-${randomUUID().slice(0, 12)}`
    const stored = this.get(id)
    const now = new Date().toISOString()
    // A save replaces the recipe, so an omitted description is removed. The sample mark, the
    // creation time and the last opening carry over from the stored one; a new recipe counts as
    // opened now.
    return this.put(
      withoutAbsent<SavedSandbox>({
        id,
        name,
        description: trimmed(input.description).slice(0, 280) || undefined,
        sources,
        isSample: input.isSample || stored?.isSample,
        createdAt: stored?.createdAt ?? now,
        updatedAt: now,
        lastOpenedAt: stored?.lastOpenedAt ?? now,
      }),
    )
  }

  touchLastOpened(id: string): SavedSandbox | null {
    const stored = this.get(id)
    // Leaves updatedAt alone, as opening changes nothing in the recipe. Null when the id is
    // unknown.
    return stored && this.put({ ...stored, lastOpenedAt: new Date().toISOString() })
  }

  delete(id: string): boolean {
    if (!this.get(id)) return false
    this.file.update((file) => ({
      ...file,
      sandboxes: file.sandboxes.filter((sandbox) => sandbox.id !== id),
    }))
    return true
  }

  private put(sandbox: SavedSandbox): SavedSandbox {
    this.file.update(({ version, sandboxes }) => {
      // A known recipe keeps its position in the file and a new one goes to the end; list does the
      // sorting.
      const index = sandboxes.findIndex(({ id }) => id === sandbox.id)
      return { version, sandboxes: index < 0 ? [...sandboxes, sandbox] : sandboxes.with(index, sandbox) }
    })
    return sandbox
  }
}
