/*
 * Sorts stored procedures into buckets by what they do, by the entity they concern, or by schema.
 * The first two work on the same tokens of the name and the same verb table: intent takes the
 * first token that is a known verb, while the entity skips a verb in front.
 */
import type { CatalogRoutine } from '@/shared/data/schemaCatalog'
import { wordsOf } from '@/shared/wordsOf'
import { bySchema } from './bySchema'
import { singularizeStem, titleCaseWord, tokenizeIdentifier } from './nameWords'
import { type BucketLook, findSharedKeys, makeBuckets, sortByKey, sortInto } from './smartBucket'

const INTENTS = {
  read: { label: 'Read & Retrieval', colorToken: 'series3', icon: 'database' },
  write: { label: 'Write & Updates', colorToken: 'series2', icon: 'file-text' },
  delete: { label: 'Delete & Cleanup', colorToken: 'series6', icon: 'shield' },
  admin: { label: 'Admin, Sync & Jobs', colorToken: 'series5', icon: 'cog' },
  general: { label: 'General Procedures', colorToken: 'series8', icon: 'folder' },
} satisfies Record<string, BucketLook>

type ProcedureIntent = keyof typeof INTENTS

const verbs = (intent: ProcedureIntent, words: string) =>
  wordsOf(words).map((verb) => [verb, intent] as const)

/**
 * Looked up with whole lower-case tokens, so "updated" does not count as "update". A verb entered
 * under two intents would take the later one, as a Map keeps the last value for a key.
 */
const INTENT_OF_VERB = new Map([
  ...verbs(
    'read',
    `get list search find select load fetch read report export lookup query count check verify validate view show
    summary retrieve browse filter`,
  ),
  ...verbs(
    'write',
    `insert create add update save upsert set merge modify edit post put register assign approve reject reset
    change enable disable toggle link unlink mark record submit complete cancel close reopen`,
  ),
  ...verbs(
    'delete',
    'delete del remove purge archive cleanup clean drop clear truncate expire revoke prune wipe',
  ),
  ...verbs(
    'admin',
    `sync import migrate rebuild reindex process job calc calculate compute batch schedule notify send email
    refresh backup restore maintain audit log seed init deploy run exec recalc recalculate index vacuum`,
  ),
])

/**
 * Left in place, a prefix such as "usp" would become the first token and so pass for the entity.
 */
const PROC_PREFIX_RE = /^(?:usp|sp|proc|prc|pr|p)_/i

const tokensOf = ({ name }: CatalogRoutine): string[] => tokenizeIdentifier(name.replace(PROC_PREFIX_RE, ''))

/** The first verb in its name decides. */
export const classifyProcedureIntent = (procedure: CatalogRoutine): ProcedureIntent =>
  tokensOf(procedure)
    .map((token) => INTENT_OF_VERB.get(token))
    .find(Boolean) ?? 'general'

/**
 * "usp_GetOrderItems" has the tokens get, order and items; "get" is a verb, so the entity is
 * "order". A lone verb stands for itself, and a name without tokens, such as "usp_", is used
 * whole.
 */
const entityOf = (procedure: CatalogRoutine): string => {
  const [first = procedure.name, second] = tokensOf(procedure)
  return singularizeStem(second !== undefined && INTENT_OF_VERB.has(first) ? second : first)
}

const byEntity = (procedures: readonly CatalogRoutine[]) => {
  // A procedure that is not in this map gets an undefined key, for which the "Other Procedures"
  // look is passed along.
  const entities = findSharedKeys(procedures, entityOf)
  return sortByKey(
    procedures,
    (procedure) => entities.get(procedure),
    (entity) => ({ label: titleCaseWord(entity), icon: 'layers' }),
    { label: 'Other Procedures', icon: 'folder' },
  )
}

export const groupProcedures = (procedures: readonly CatalogRoutine[], strategy?: string) =>
  makeBuckets('procedures', strategy, {
    intent: () => sortInto(INTENTS, procedures, classifyProcedureIntent),
    prefix: () => byEntity(procedures),
    schema: () => bySchema(procedures),
  })
