import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { watchConnection } from '@/frontend/state/workbench/connections/watchConnection'
import { showsSqlTab, workspaceTabFor } from '@/frontend/state/workbench/sql/sqlTab'
import {
  openOrFocusWorkspaceTab,
  replaceWorkspaceTabInPlace,
  type TabsUpdate,
} from '@/frontend/state/workbench/tabs/tabList'
import { nextWorkspaceTabId, type WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import type { FederationConnectionId } from '@/shared/federation/federationConnectionId'
import { isSameData } from '@/shared/isSameData'

/** What the query wizard works on. */
interface WizardQuery {
  title: string
  ir: QueryGraphIr
  /** Absent while it is being written. */
  sql?: string
  dirty: boolean
  savedQueryId?: string
  /** This SQL tab's place in the strip goes to the wizard. */
  sourceSqlTabId?: string
  /** The sandbox that it runs in; absent: the active connection. */
  connectionId?: FederationConnectionId
}

export const isWizardTab = (tab: WorkspaceTab): boolean => tab.kind === 'wizard'

/** The strip with the wizard in front, in place of the given tab if there is one. */
export const showWizardTab = (get: GetWorkbench, replacedTabId?: string): TabsUpdate => {
  const { workspaceTabs, tabMru, wizardTitle } = get()
  const wizard = { id: nextWorkspaceTabId('wizard'), kind: 'wizard', title: wizardTitle } as const
  return replaceWorkspaceTabInPlace(workspaceTabs, tabMru, replacedTabId, wizard)
}

/** An unsaved text whose place the wizard took gets a tab again when the wizard moves on. */
const withLeftSource = (tabs: WorkspaceTab[], nextSourceId: string | undefined, get: GetWorkbench) => {
  const { sqlTabs, wizardSourceSqlTabId } = get()
  const left = sqlTabs.find(({ id }) => id === wizardSourceSqlTabId && id !== nextSourceId)
  return left?.dirty ? openOrFocusWorkspaceTab(tabs, [], workspaceTabFor(left)).workspaceTabs : tabs
}

/** Another query takes the wizard, without any link or result of the one before. */
export const startWizardQuery = (query: WizardQuery, set: SetWorkbench, get: GetWorkbench): void => {
  const { workspaceTabs, wizardQueryNumber, wizardInlineResult, wizardConnectionId } = get()
  const { sourceSqlTabId } = query
  const source = workspaceTabs.find((tab) => sourceSqlTabId !== undefined && showsSqlTab(tab, sourceSqlTabId))
  const tabs = showWizardTab(get, source?.id)
  const isOwnResult =
    wizardInlineResult?.writtenSql === query.sql?.trim() &&
    wizardConnectionId === (query.connectionId ?? null)
  set({
    ...tabs,
    workspaceTabs: withLeftSource(tabs.workspaceTabs, sourceSqlTabId, get),
    activeView: 'wizard',
    wizardTitle: query.title,
    wizardIr: query.ir,
    wizardSql: query.sql ?? '',
    wizardSqlWritten: Promise.resolve(),
    wizardQueryNumber: wizardQueryNumber + 1,
    wizardSavedQueryId: query.savedQueryId ?? null,
    wizardSourceSqlTabId: sourceSqlTabId ?? null,
    wizardConnectionId: query.connectionId ?? null,
    wizardDirty: query.dirty,
    wizardUntouched: null,
    wizardRunning: false,
    ...(!isOwnResult && { wizardInlineResult: null, wizardInlineResultsMaximized: false }),
  })
}

/** A change that the user makes. Once the query is again as it was saved or opened, there is nothing to save. */
export const withWizardEdit = (
  { wizardTitle, wizardIr, wizardDirty, wizardUntouched }: WorkbenchState,
  change: Partial<Pick<WorkbenchState, 'wizardTitle' | 'wizardIr'>>,
) => {
  const before = wizardDirty ? wizardUntouched : { wizardTitle, wizardIr }
  const edited = { wizardTitle, wizardIr, ...change }
  return { ...edited, wizardDirty: !isSameData(edited, before), wizardUntouched: before }
}

/** Whether the canvas is as the program drew it from a table, which is done again as easily. */
export const isUntouchedQuery = ({ wizardTitle, wizardIr, wizardUntouched }: WorkbenchState): boolean =>
  isSameData({ wizardTitle, wizardIr }, wizardUntouched)

/** Tells later whether the wizard still holds the query that it holds now. */
export const watchWizardQuery = (get: GetWorkbench): (() => boolean) => {
  const isSameConnection = watchConnection(get)
  const { wizardQueryNumber } = get()
  return () => isSameConnection() && get().wizardQueryNumber === wizardQueryNumber
}

/** The graph changes at once, its SQL a moment later: whoever needs both waits for it. */
export const settleWizardSql = async (get: GetWorkbench): Promise<void> => {
  const written = get().wizardSqlWritten
  await written
  if (get().wizardSqlWritten !== written) await settleWizardSql(get)
}
