import type { StoreApi } from 'zustand'
import { askForParametersWith, type FilledStatement } from '@/frontend/common/askForParameters'
import type { GetWorkbench, SetWorkbench, WorkbenchStore } from '@/frontend/state/workbench/actionGroup'
import { watchConnection } from '@/frontend/state/workbench/connections/watchConnection'
import { extractSqlParameters } from '@/shared/sql/parameters/extractSqlParameters'
import type { SqlParameter, SqlParameterBinding } from '@/shared/sql/parameters/sqlParameter'
import { nameConnection, type QueryTarget } from './queryTarget'
import { fillInParameters } from './typedParameters'

interface Question extends Pick<QueryTarget, 'connectionId' | 'connectionName' | 'environment' | 'dialect'> {
  tabId: string
  sql: string
}

const rememberedValueKey = (connectionId: string, parameterKey: string): string =>
  `${connectionId}::${parameterKey.toLowerCase()}`

const describeValues = (parameters: SqlParameter[], bindings: Record<string, SqlParameterBinding>): string =>
  parameters
    .flatMap(({ key, name }) => {
      const { type, value } = bindings[key] ?? {}
      return type ? `${name} = ${type === 'null' ? 'NULL' : value}` : []
    })
    .join(', ')

/** Returns whether the user must give values. If so, `onFilled` gets the statement with the values. */
export const promptForParameters = (
  question: Question,
  onFilled: (sql: string, given: string) => void,
  set: SetWorkbench,
  get: GetWorkbench,
): boolean => {
  const { sql, connectionId, dialect } = question
  const { sessionVariables } = get()
  const parameters = extractSqlParameters(sql, dialect).parameters.filter(
    ({ key }) => !sessionVariables.includes(key),
  )
  if (parameters.length === 0) return false

  const initialBinding = (key: string, type: SqlParameterBinding['type']): SqlParameterBinding => ({
    ...(get().recentSqlParameterValues[rememberedValueKey(connectionId, key)] ?? { type, value: '' }),
  })
  const onSubmit = (bindings: Record<string, SqlParameterBinding>) => {
    const submitted = Object.entries(bindings).map(([key, binding]) => [
      rememberedValueKey(connectionId, key),
      binding,
    ])
    set(({ recentSqlParameterValues }) => ({
      parameterPrompt: null,
      recentSqlParameterValues: { ...recentSqlParameterValues, ...Object.fromEntries(submitted) },
    }))
    onFilled(fillInParameters(sql, bindings, dialect), describeValues(parameters, bindings))
  }
  const initialBindings = Object.fromEntries(
    parameters.map(({ key, suggestedType }) => [key, initialBinding(key, suggestedType)]),
  )
  set({ parameterPrompt: { ...question, parameters, initialBindings, onSubmit } })
  return true
}

/** Asks for statements run outside the editor. The tiles of a dashboard load together, but ask one by one. */
export const answerParameters = ({ getState: get, setState: set, subscribe }: StoreApi<WorkbenchStore>) => {
  /** Also when it is dismissed, or goes with its connection. */
  const untilPromptIsGone = () =>
    new Promise<void>((resolve) => {
      const { parameterPrompt } = get()
      const stop = subscribe((state) => {
        if (state.parameterPrompt === parameterPrompt) return
        stop()
        resolve()
      })
    })

  askForParametersWith(async ({ sql, connectionId, dialect }) => {
    const isSameConnection = watchConnection(get)
    while (get().parameterPrompt) await untilPromptIsGone()
    if (!isSameConnection()) return null
    let filled: FilledStatement | null = null
    const question = { tabId: '', sql, connectionId, dialect, ...nameConnection(connectionId, get) }
    const fill = (sql: string, given: string) => {
      filled = { sql, given }
    }
    if (!promptForParameters(question, fill, set, get)) return { sql }
    await untilPromptIsGone()
    return filled
  })
}
