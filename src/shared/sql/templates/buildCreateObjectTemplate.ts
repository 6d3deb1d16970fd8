/*
 * Turns a kind of object and some optional names into a CREATE statement in the chosen dialect,
 * with a title for its tab. The names are settled first: blank ones give way to defaults, and one
 * rule finds the schema of both the object and its target table. A switch then hands them, still
 * unquoted, to the builder of that kind. Nothing here runs the SQL or keeps state between calls.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { hasOneSchema } from '@/shared/sql/quoting'
import { buildFunctionTemplate } from './buildFunctionTemplate'
import { buildProcedureTemplate } from './buildProcedureTemplate'
import { buildTableTemplate } from './buildTableTemplate'
import { buildTriggerTemplate } from './buildTriggerTemplate'
import { buildViewTemplate } from './buildViewTemplate'
import type { CreatableObjectKind } from './creatableObjectKind'
import { getCreatableObjectTabTitle } from './creatableObjects'
import { sanitizeIdentifierFragment } from './sanitizeIdentifierFragment'

/** The schema that a generated CREATE statement writes in front of its object, if any. */
export const resolveEffectiveSchema = (dialect: SqlDialect, schema?: string): string | undefined => {
  const name = schema?.trim()
  // SQLite takes this branch: "Main" yields undefined, so the object's name stands alone, while an
  // attached database such as " aux " comes back as "aux".
  if (hasOneSchema(dialect)) return name && !/^(main|default)$/i.test(name) ? name : undefined
  if (name) return name
  if (dialect === 'tsql') return 'dbo'
  return dialect === 'postgres' ? 'public' : undefined
}

export interface CreateObjectTemplateOptions {
  dialect: SqlDialect
  schema?: string
  objectName?: string
  /** The table that a view reads or a trigger fires on. */
  targetTableSchema?: string
  targetTableName?: string
}

interface CreateObjectTemplate {
  tabTitle: string
  sql: string
}

const defaultName = (kind: CreatableObjectKind, dialect: SqlDialect, target: string | undefined): string => {
  // Without a target the fragment stays undefined, which is what lets `??` below pick "NewView".
  // An empty string would pass through it and give "vw_", so the caller must not hand one over.
  const fragment = target && sanitizeIdentifierFragment(target)
  switch (kind) {
    case 'table':
      return 'NewTable'
    case 'view':
      return `vw_${fragment ?? 'NewView'}`
    case 'procedure':
      return dialect === 'tsql' ? 'usp_NewProcedure' : 'sp_new_procedure'
    case 'function':
      return dialect === 'tsql' ? 'fn_NewFunction' : 'fn_new_function'
    case 'trigger':
      return fragment ? `trg_${fragment}_AfterInsert` : 'trg_NewTrigger'
  }
}

/** A CREATE statement for the user to edit and run, and the title of its tab. */
export const buildCreateObjectTemplate = (
  kind: CreatableObjectKind,
  options: CreateObjectTemplateOptions,
): CreateObjectTemplate => {
  const { dialect } = options
  const schema = resolveEffectiveSchema(dialect, options.schema)
  // A blank name has to become undefined, not "", because the `??` fallbacks here and in the
  // default name only replace a missing value.
  const target = options.targetTableName?.trim() || undefined
  // A target without a schema is looked for where the object itself goes.
  const targetSchema = resolveEffectiveSchema(dialect, options.targetTableSchema ?? options.schema)
  const name = options.objectName?.trim() || defaultName(kind, dialect, target)
  const tabTitle = getCreatableObjectTabTitle(kind)
  switch (kind) {
    case 'table':
      return { tabTitle, sql: buildTableTemplate(dialect, schema, name) }
    case 'view':
      return { tabTitle, sql: buildViewTemplate(dialect, schema, name, targetSchema, target) }
    case 'procedure':
      return { tabTitle, sql: buildProcedureTemplate(dialect, schema, name) }
    case 'function':
      return { tabTitle, sql: buildFunctionTemplate(dialect, schema, name) }
    case 'trigger':
      return {
        tabTitle: target ? `${tabTitle} (${target})` : tabTitle,
        sql: buildTriggerTemplate(dialect, schema, name, targetSchema, target ?? 'TargetTable'),
      }
  }
}
