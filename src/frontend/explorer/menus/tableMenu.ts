/*
 * Lists what can be done with a table or a view, from opening its rows to scripting its removal.
 * The role decides which entries appear, while those for new objects stay and carry their reason
 * if refused. Entries that produce SQL write it into a tab; of these only the row count is also
 * run at once. Source and role are read once, when the menu is built.
 */
import {
  ChartColumn,
  CodeXml,
  Copy,
  Download,
  Eye,
  FileCode,
  FileSpreadsheet,
  GitBranch,
  Hash,
  Plus,
  Table2,
  Trash2,
  Wrench,
} from 'lucide-react'
import { copyLabelled } from '@/frontend/common/copyLabelled'
import {
  handleCopyTableDdl,
  handleExportTable,
  handleOpenTableInWorksheet,
} from '@/frontend/explorer/actions/tableActions'
import { currentSource } from '@/frontend/state/items/currentSource'
import { openTableAsInsight } from '@/frontend/state/workbench/handOffs/openTableAsInsight'
import { recordTableLibraryAccess } from '@/frontend/state/workbench/recordTableLibraryAccess'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import {
  buildAlterTableSql,
  buildCountSql,
  buildDropTableSql,
  buildSelectSql,
  buildSelectTopSql,
} from '@/shared/sql/objectSql'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import { buildCreateObjectMenuItem } from './createObjectEntry'

/**
 * A table offers a sibling table and a trigger, a view only another view. The trigger needs the
 * schema twice, for itself and for its target: on Orders the label reads 'New Trigger on Orders…'.
 */
const createEntries = ({ kind, schema, name }: CatalogTable): MenuEntries =>
  kind === 'table'
    ? [
        buildCreateObjectMenuItem('table', { schema }),
        buildCreateObjectMenuItem('trigger', {
          label: `New Trigger on ${name}…`,
          schema,
          targetTableSchema: schema,
          targetTableName: name,
        }),
      ]
    : [buildCreateObjectMenuItem('view', { schema })]

/** For tables and views. */
export const tableMenu = (table: CatalogTable): MenuEntries => {
  const { connectionId, dialect, capabilities } = currentSource()
  const { openTableGrid, selectTable, openTableInWizard, createSqlTab, runSqlInTab } =
    useWorkbenchStore.getState()
  const { showSqlEditor, showTechnicalSchemaHealth, allowSchemaDdlTools } = capabilities
  const { name, fullName } = table
  // Views never get the ALTER and DROP scripts, and for tables the role must allow both the editor
  // and schema tools.
  const mayChange = table.kind === 'table' && showSqlEditor && allowSchemaDdlTools

  // Records the use for the library, then returns what createSqlTab gives, because countRows needs
  // it to run the SQL in that same tab.
  const query = (title: string, sql: string) => {
    recordTableLibraryAccess(connectionId, table)
    return createSqlTab(title, sql)
  }
  const countRows = () => {
    const sql = buildCountSql(table, dialect)
    // The tab is created first, as the inner call is evaluated before the outer. The same `sql` is
    // shown and run, so the user sees exactly what was counted.
    void runSqlInTab(query(`${name}_count`, sql), sql)
  }

  return [
    {
      icon: Table2,
      label: 'Open Top 5,000 Rows',
      onSelect: () => void openTableGrid(table, DEFAULT_ROW_LIMIT),
    },
    {
      icon: Eye,
      label: showTechnicalSchemaHealth ? 'Inspect Schema & Indexes' : 'View Fields & Columns',
      // Roles differ only in the wording of this entry; the action is the same.
      onSelect: () => selectTable(table, false),
    },
    capabilities.showBrackwell && {
      icon: GitBranch,
      label: 'Add to Brackwell',
      onSelect: () => void openTableInWizard(table),
    },
    capabilities.showInsights && {
      icon: ChartColumn,
      label: 'Create Insight…',
      onSelect: () => openTableAsInsight(table),
    },
    capabilities.showWorksheets && {
      icon: FileSpreadsheet,
      label: 'Open in Worksheet…',
      onSelect: () => void handleOpenTableInWorksheet(table),
    },
    showSqlEditor && {
      icon: CodeXml,
      label: 'Select Top 5,000 in SQL Editor',
      onSelect: () => query(name, buildSelectTopSql(table, dialect)),
    },
    showSqlEditor && {
      icon: Plus,
      label: 'New Query',
      onSelect: () => query(name, buildSelectSql(table, dialect)),
    },
    showSqlEditor && { icon: Hash, label: 'Count Rows (SQL)', onSelect: countRows },
    { icon: Download, label: 'Export Data…', onSelect: () => void handleExportTable(table) },
    { kind: 'separator' },
    (showSqlEditor || showTechnicalSchemaHealth) && {
      icon: FileCode,
      label: 'Copy CREATE DDL',
      // Either capability is enough, so a role without the editor can still copy the DDL.
      onSelect: () => void handleCopyTableDdl(table),
    },
    { icon: Copy, label: 'Copy Qualified Name', onSelect: () => void copyLabelled(fullName, fullName) },
    { kind: 'separator' },
    ...createEntries(table),
    { kind: 'separator' },
    mayChange && {
      icon: Wrench,
      label: 'Script ALTER TABLE…',
      // Goes to createSqlTab directly, so unlike the SELECT entries it records no library use.
      onSelect: () => createSqlTab(`alter_${name}`, buildAlterTableSql(table, dialect)),
    },
    mayChange && {
      icon: Trash2,
      label: 'Script DROP TABLE…',
      danger: true,
      // Only the text of the statement is placed in a tab, 'drop_Orders' for Orders; the table
      // stays until the user runs it.
      onSelect: () => createSqlTab(`drop_${name}`, buildDropTableSql(table, dialect)),
    },
  ]
}
