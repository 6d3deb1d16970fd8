/*
 * Sorts triggers into buckets by target table, purpose or schema. The target is read from the
 * definition after comments and strings are removed, as the dialect requires; the purpose is
 * guessed from the name alone. When no target can be read for any trigger, grouping by target
 * turns into grouping by purpose.
 */
import type { CatalogRoutine } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { bySchema } from './bySchema'
import { containing } from './nameWords'
import { type BucketLook, makeBuckets, sortByKey, sortInto } from './smartBucket'
import { namesBehind, stripSqlCommentsAndStrings } from './strippedSql'

/** Read from the trigger's definition, which not every source gives. */
interface TriggerMeta {
  targetTable?: string
  /** Such as "AFTER INSERT, UPDATE". */
  timing?: string
}

/**
 * Passes over the ON of "ON DUPLICATE KEY" and "ON CONFLICT", and the second one in "ON CONFLICT
 * ON CONSTRAINT", since no table name follows them.
 */
const findTargets = namesBehind(String.raw`ON(?!\s+(?:DUPLICATE\s+KEY|CONFLICT)\b)(?<!CONFLICT\s+ON)`)

const EVENT = '(?:INSERT|UPDATE|DELETE)'
/**
 * An event must follow the keyword, so "FOR EACH ROW" is not mistaken for a timing.
 */
const TIMING = new RegExp(String.raw`\b(?:INSTEAD\s+OF|AFTER|BEFORE|FOR)\s+${EVENT}(?:\s*,\s*${EVENT})*`, 'i')

export const extractTriggerMeta = ({ definition = '' }: CatalogRoutine, dialect: SqlDialect): TriggerMeta => {
  // Without this step an ON inside a remark or a string could be taken for the target. A missing
  // definition is treated as empty text.
  const sql = stripSqlCommentsAndStrings(definition, dialect)
  return {
    targetTable: findTargets(sql)[0],
    timing: TIMING.exec(sql)?.[0].replace(/\s+/g, ' ').toUpperCase(),
  }
}

const TRIG_PREFIX_RE = /^(?:trg|tr|trig|tgr|t)_/i
const TRIG_AUDIT_RE = containing('audit log hist track updated modified timestamp created archive change')
const TRIG_VALID_RE = containing('valid check prevent guard enforce restrict verify constraint block deny')
const TRIG_SYNC_RE = containing(
  'sync cascade propagate update rollup recalc denorm refresh notify queue mirror index counter',
)

const PURPOSES = {
  audit: { label: 'Audit & History', colorToken: 'series1', icon: 'shield' },
  validation: { label: 'Validation & Integrity', colorToken: 'series2', icon: 'shield' },
  sync: { label: 'Cascade & Sync', colorToken: 'series3', icon: 'cog' },
  other: { label: 'Other Triggers', colorToken: 'series8', icon: 'folder' },
} satisfies Record<string, BucketLook>

const groupTriggersByPurpose = (triggers: readonly CatalogRoutine[]) =>
  sortInto(PURPOSES, triggers, (trigger) => {
    const name = trigger.name.replace(TRIG_PREFIX_RE, '')
    // Audit has to come before sync: its word "updated" contains the sync word "update", so
    // "trg_SetUpdatedAt" would otherwise be "sync".
    if (TRIG_AUDIT_RE.test(name)) return 'audit'
    if (TRIG_VALID_RE.test(name)) return 'validation'
    return TRIG_SYNC_RE.test(name) ? 'sync' : 'other'
  })

const byTarget = (triggers: readonly CatalogRoutine[], dialect: SqlDialect) => {
  // Worked out once per trigger, then used both for the check below and for the sorting.
  const targets = new Map(
    triggers.map((trigger) => [trigger, extractTriggerMeta(trigger, dialect).targetTable]),
  )
  // With no target at all, sorting by it would tell the triggers apart in no way.
  if (![...targets.values()].some(Boolean)) return groupTriggersByPurpose(triggers)
  return sortByKey(
    triggers,
    (trigger) => targets.get(trigger),
    (label) => ({ label, subtitle: 'Target table', icon: 'database' }),
    { label: 'Other Triggers', icon: 'folder' },
  )
}

export const groupTriggers = (triggers: readonly CatalogRoutine[], dialect: SqlDialect, strategy?: string) =>
  makeBuckets('triggers', strategy, {
    target: () => byTarget(triggers, dialect),
    purpose: () => groupTriggersByPurpose(triggers),
    schema: () => bySchema(triggers),
  })
