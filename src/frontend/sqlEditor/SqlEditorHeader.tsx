/*
 * Draws the toolbar above the SQL editor: what the shown tab is called and where it belongs, then
 * the buttons that act on its text. Rendering subscribes to the store through hooks, while the
 * click handlers read it afresh with getState, so they work on the tab that is shown at the moment
 * of the click. Saving is left to the onSave callback of the parent, and the wizard and the
 * assistant appear only where the capabilities allow them.
 */
import { AlignLeft, Save, Sparkles, Workflow } from 'lucide-react'
import { SANDBOX_DIALECT_LABEL } from '@/frontend/federation/sourceLabels'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { changeGridSql } from '@/frontend/state/workbench/sql/gridSql'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { shortcutText } from '@/frontend/ui/shortcut'
import { Tag } from '@/frontend/ui/Tag'
import { Toolbar, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { tinted } from '@/frontend/ui/tinted'
import { breakBeforeKeywords } from './breakBeforeKeywords'
import { RunButton } from './RunButton'
import { useShownSqlScope, useShownSqlTab } from './useShownSqlTab'

/**
 * Reads the store without subscribing to it, for use in handlers outside any component.
 */
const { getState } = useWorkbenchStore

/**
 * The tab's own scope gives the dialect, by which the text is split into tokens. The result of
 * changeGridSql goes to the store twice: its `written` text as the new content, and the whole
 * object beside it, so both come from the same change.
 */
const handleFormat = () => {
  const tab = shownSqlTab(getState())
  const { dialect } = findSqlScope(tab, getState())
  const gridSql = changeGridSql(tab, (sql) => breakBeforeKeywords(sql, dialect))
  getState().updateSqlTabContent(tab.id, gridSql.written, gridSql)
}

/**
 * The dialect comes from the resolved scope, while connectionId is handed on just as the tab has
 * it, even when null. The tab's id goes along as sourceSqlTabId, which ties what the wizard opens
 * to this tab.
 */
const openInWizard = () => {
  const tab = shownSqlTab(getState())
  const { id, title, sql, savedQueryId, originWizardIr, originWizardSql, connectionId } = tab
  const meta = { title, savedQueryId, sourceSqlTabId: id, originWizardIr, originWizardSql, connectionId }
  void getState().openSqlInWizard(sql, findSqlScope(tab, getState()).dialect, meta)
}

/** In a narrow view an icon stands for the word. */
const wordOrIcon = { iconWhen: 'tiny', className: '@min-[660px]:[&>svg]:hidden' } as const

const AskIcon = tinted(Sparkles, 'text-warm')

const SaveButton = ({ onSave }: { onSave: () => void }) => {
  // The tab's own connection comes first and the active one stands in when it has none. Save is
  // disabled only when both are null.
  const isConnected = useWorkbenchStore(
    (state) => (shownSqlTab(state).connectionId ?? state.activeConnectionId) !== null,
  )
  const dirty = useShownSqlTab((tab) => tab.dirty)
  return (
    <Tooltip
      text={`${dirty ? 'Save unsaved query changes' : 'Save query'} (${shortcutText('CmdOrCtrl+S')})`}
      side="bottom"
    >
      <Button
        {...wordOrIcon}
        icon={Save}
        disabled={!isConnected}
        onClick={onSave}
        className={cx(wordOrIcon.className, dirty && 'font-medium')}
      >
        Save
        {dirty && <span className="ml-1.5 inline-block size-1.5 rounded-full bg-warm align-middle" />}
      </Button>
    </Tooltip>
  )
}

const AskAiButton = () => {
  const isOpen = useWorkbenchStore((state) => state.aiDrawerOpen)
  const hint =
    'Open Private Schema-Only AI Assistant (sees your active SQL & open table schemas, zero row data)'
  return (
    <Tooltip text={hint} side="bottom">
      <Button
        icon={AskIcon}
        iconWhen="tiny"
        aria-pressed={isOpen}
        className={cx(isOpen && 'bg-pick')}
        onClick={() => getState().toggleAiDrawer()}
      >
        Ask AI
      </Button>
    </Tooltip>
  )
}

export const SqlEditorHeader = ({ onSave }: { onSave: () => void }) => {
  const title = useShownSqlTab((tab) => tab.title)
  const dirty = useShownSqlTab((tab) => tab.dirty)
  const { isFederation, catalog } = useShownSqlScope()
  const { showBrackwell, showAiAssistant } = useCapabilities()
  const connection = useWorkbenchStore((state) => findActiveProfile(state)?.name)
  // A federated tab is labelled as the sandbox, whatever its catalog. Any other shows the dialect
  // of its catalog, and no badge while there is no catalog.
  const badge = isFederation ? SANDBOX_DIALECT_LABEL : catalog?.dialect
  return (
    <Toolbar aria-label="Query" bare className="border-accent/30 border-b pl-3.5">
      <h1 className="truncate font-semibold text-lg tracking-tight">{title}</h1>
      {dirty && <span title="Unsaved changes" className="size-1.5 shrink-0 rounded-full bg-warm" />}
      {badge && (
        <span className="shrink-0 @max-xl:hidden">
          <Tag tone="sky">{badge}</Tag>
        </span>
      )}
      {!isFederation && connection && (
        <span title={connection} className="min-w-0 truncate text-muted text-sm @max-xl:hidden">
          {connection}
        </span>
      )}
      <ToolbarSpacer />
      <RunButton />
      <SaveButton onSave={onSave} />
      <Button {...wordOrIcon} icon={AlignLeft} onClick={handleFormat}>
        Format
      </Button>
      {showBrackwell && (
        <Tooltip text="Translate SQL into Visual Query Designer" side="bottom">
          <Button {...wordOrIcon} icon={Workflow} onClick={openInWizard}>
            Wizard
          </Button>
        </Tooltip>
      )}
      {showAiAssistant && <AskAiButton />}
    </Toolbar>
  )
}
