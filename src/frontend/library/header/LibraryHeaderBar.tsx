/*
 * Draws the library's title row: icon, title, a subtitle with figures, and the buttons that create
 * things in the shown category. Categories of saved items and categories of schema objects get
 * different buttons, chosen by isArtifactCategory. Rendering subscribes to single values of the
 * workbench store, while clicks read the store afresh and call its actions or the tab helpers.
 * User capabilities and the connection's abilities decide which of the buttons appear.
 */
import {
  ChartColumn,
  CodeXml,
  FileSpreadsheet,
  FolderPlus,
  GitBranch,
  LayoutDashboard,
  Plus,
  RefreshCw,
} from 'lucide-react'
import { LIBRARY_CATEGORY_ICONS } from '@/frontend/library/categoryIcons'
import type { ShownCategory } from '@/frontend/library/pipeline/useCategory'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { openNewInsight, startDashboard } from '@/frontend/state/workbench/tabs/newTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { IconTile } from '@/frontend/ui/IconTile'
import { Toolbar } from '@/frontend/ui/Toolbar'
import { Truncate } from '@/frontend/ui/Truncate'
import { isReadOnlySource } from '@/shared/connections/isReadOnlySource'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'
import {
  categoryToCreatableKind,
  getLibraryTabTitle,
  isArtifactCategory,
} from '@/shared/library/libraryCategoryMeta'
import { getCreatableObjectLabel, supportsCreatableObjectKind } from '@/shared/sql/templates/creatableObjects'
import { buildStarterSql, getHeaderSubtitle } from './headerTexts'

/**
 * For click handlers: it reads the store at that moment and doesn't subscribe the component to
 * changes.
 */
const getWorkbench = useWorkbenchStore.getState

const openStarterSql = () => {
  const { catalog, createSqlTab } = getWorkbench()
  // The fallback title applies both without a catalog and with an empty database name, which is
  // why this is not a ?? test. The SQL builder copes with a null catalog by itself.
  createSqlTab(catalog?.databaseName || 'New Query', buildStarterSql(catalog))
}

const SavedItemButtons = ({ category }: { category: LibraryViewCategory }) => {
  // Capabilities matter just for the last set of buttons; insights and worksheets show theirs
  // regardless. The hook still has to run before the early returns, since React needs the same
  // hooks in each render.
  const { showBrackwell, showSqlEditor } = useCapabilities()
  if (category === 'insights') {
    return (
      <>
        <Button icon={LayoutDashboard} iconWhen="tiny" onClick={() => void startDashboard()}>
          New Dashboard
        </Button>
        <Button variant="primary" icon={ChartColumn} onClick={() => openNewInsight('bar')}>
          New Insight
        </Button>
      </>
    )
  }
  if (category === 'worksheets') {
    return (
      <Button variant="primary" icon={FileSpreadsheet} onClick={() => getWorkbench().openBlankWorksheet()}>
        New Worksheet
      </Button>
    )
  }
  // Reached by the remaining saved categories. With neither capability, the row has no buttons
  // from here.
  return (
    <>
      {showBrackwell && (
        <Button icon={GitBranch} iconWhen="tiny" onClick={() => getWorkbench().setActiveView('wizard')}>
          Brackwell
        </Button>
      )}
      {showSqlEditor && (
        <Button variant="primary" icon={CodeXml} onClick={openStarterSql}>
          New SQL
        </Button>
      )}
    </>
  )
}

const SchemaButtons = ({ category }: { category: LibraryViewCategory }) => {
  const { showSqlEditor } = useCapabilities()
  const isLoading = useWorkbenchStore((state) => state.catalogLoading)
  // Without a creatable kind for the category, the refresh button stands alone.
  const kind = categoryToCreatableKind(category)
  // Gives back the bare flag and not the object it comes from, so the component re-renders when
  // the answer changes and not at each change of the store.
  const canCreate = useWorkbenchStore((state) => {
    const profile = findActiveProfile(state)
    // With no active profile the source counts as writable.
    const isReadOnly = profile !== undefined && isReadOnlySource(profile)
    // Until a catalog has loaded, the answer is the one for SQLite, so the button may come or go
    // once the real dialect is known.
    return kind && supportsCreatableObjectKind(state.catalog?.dialect ?? 'sqlite', kind, isReadOnly).supported
  })
  return (
    <>
      <Button
        icon={RefreshCw}
        iconWhen="compact"
        title="Refresh Schema"
        busy={isLoading}
        onClick={() => void getWorkbench().refreshCatalog(true)}
      >
        Refresh Schema
      </Button>
      {kind && canCreate && showSqlEditor && (
        <Button variant="primary" icon={Plus} onClick={() => getWorkbench().openNewObjectDdlTab(kind)}>
          {getCreatableObjectLabel(kind)}
        </Button>
      )}
    </>
  )
}

export const LibraryHeaderBar = ({ shown, onNewGroup }: { shown: ShownCategory; onNewGroup: () => void }) => {
  // A scope means that the category can hold groups: it brings the New Group button and the sky
  // tone of the icon.
  const { category, scope } = shown
  const catalog = useWorkbenchStore((state) => state.catalog)
  return (
    <Toolbar aria-label="Library" bare className="mt-1 shrink-0 px-4">
      <IconTile icon={LIBRARY_CATEGORY_ICONS[category]} tone={scope ? 'sky' : 'warm'} />
      <h1 className="mx-1 truncate @max-lg:mr-auto @lg:shrink-0 font-semibold text-lg tracking-tight">
        {getLibraryTabTitle(category)}
      </h1>
      <Truncate className="mr-auto rounded-full bg-track px-2 py-0.5 text-secondary text-sm @max-lg:hidden">
        {getHeaderSubtitle(shown, catalog)}
      </Truncate>
      {scope && (
        <Button icon={FolderPlus} iconWhen="tiny" onClick={onNewGroup}>
          New Group
        </Button>
      )}
      {isArtifactCategory(category) ? (
        <SavedItemButtons category={category} />
      ) : (
        <SchemaButtons category={category} />
      )}
    </Toolbar>
  )
}
