/*
 * Shows the parts that frame a screen: a working tab strip, toolbar and splitters in one small
 * workspace, then cards and tabs. The workspace keeps its open tabs, selected title and two pane
 * sizes in local state; tabs and splitters report changes through callbacks, and the new values
 * flow back into them and into the panes. The cards are static, and the tabs of the last example
 * take their value from Held.
 */
import {
  ChartColumn,
  ChevronDown,
  CodeXml,
  Database,
  Download,
  FileSpreadsheet,
  KeyRound,
  Play,
  Plug,
  Plus,
  Redo2,
  Table2,
  Undo2,
} from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Card } from '@/frontend/ui/Card'
import { IconButton } from '@/frontend/ui/IconButton'
import { Splitter } from '@/frontend/ui/Splitter'
import { Tab } from '@/frontend/ui/Tab'
import { TabStrip } from '@/frontend/ui/TabStrip'
import { Tabs } from '@/frontend/ui/Tabs'
import { Tag } from '@/frontend/ui/Tag'
import { Toolbar, ToolbarDivider, ToolbarGroup, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import type { KitExample } from './KitPage'
import { Held } from './layout'

/**
 * The title doubles as the React key, the mark of the selected tab and the name by which a tab is
 * closed, so titles have to be unique. The last one is long on purpose of layout: it shows how a
 * tab treats a title that needs more room than its neighbours.
 */
const documents = [
  { title: 'Overview', icon: Database, fixed: true },
  { title: 'Orders', icon: Table2 },
  { title: 'Monthly_Revenue', icon: CodeXml, unsaved: true },
  { title: 'Revenue over time by category and region', icon: ChartColumn },
]

/**
 * Closing a tab filters its title out into a new array, so the documents list stays whole and the
 * plus button can bring all of its tabs back by setting it again. A fixed document gets no
 * onClose, which leaves Overview in place. The toolbar heading simply repeats the selected title.
 */
const Workspace = () => {
  const [open, setOpen] = useState(documents)
  // Has to match the title of a document for a tab to be marked as selected at the start.
  const [selected, setSelected] = useState('Monthly_Revenue')
  // Width in pixels of the left pane, which comes before its splitter. The splitter allows 120 to
  // 420, and its initial prop repeats the 200 given here, so the two belong together.
  const [width, setWidth] = useState(200)
  // Height in pixels of the results pane. It sits below its splitter, hence pane is after:
  // dragging the line up makes this pane taller. The range is 36 to 100, and initial repeats the
  // 44 given here.
  const [height, setHeight] = useState(44)
  return (
    <div className="overflow-hidden rounded-2xl border border-hairline bg-surface shadow-card">
      <TabStrip
        aria-label="Open documents"
        actions={<IconButton icon={Plus} label="New tab" size="small" onClick={() => setOpen(documents)} />}
      >
        {open.map(({ title, icon, unsaved, fixed }) => (
          <Tab
            key={title}
            icon={icon}
            title={title}
            tooltip={title}
            selected={title === selected}
            unsaved={unsaved}
            onClick={() => setSelected(title)}
            onClose={fixed ? undefined : () => setOpen(open.filter((one) => one.title !== title))}
          />
        ))}
      </TabStrip>
      <Toolbar aria-label="Query">
        <strong className="mx-1 truncate font-semibold text-lg">{selected}</strong>
        <Tag tone="sky">SQLite</Tag>
        <ToolbarSpacer />
        <ToolbarGroup>
          <IconButton icon={Undo2} label="Undo" shortcut="CmdOrCtrl+Z" />
          <IconButton icon={Redo2} label="Redo" disabled />
        </ToolbarGroup>
        <ToolbarDivider />
        <Button>Format</Button>
        <Button variant="primary" icon={Play} shortcut="CmdOrCtrl+Enter">
          Run
        </Button>
      </Toolbar>
      <div className="flex h-36">
        <div style={{ width }} className="shrink-0 bg-subtle p-2.5 text-muted text-sm">
          {width} px
        </div>
        <Splitter
          aria-label="Field list width"
          axis="x"
          pane="before"
          size={width}
          min={120}
          max={420}
          initial={200}
          onResize={setWidth}
        />
        <div className="flex min-w-0 flex-1 flex-col">
          <div className="flex-1 p-2.5 text-muted text-sm">
            Drag a line, use the arrow keys, or double-click it.
          </div>
          <Splitter
            aria-label="Results height"
            axis="y"
            pane="after"
            size={height}
            min={36}
            max={100}
            initial={44}
            onResize={setHeight}
          />
          <div style={{ height }} className="bg-subtle">
            <Toolbar size="small" aria-label="Results" className="border-b-0">
              <strong className="font-semibold">Results</strong>
              <span className="text-muted text-sm">35 rows · 12 ms</span>
              <ToolbarSpacer />
              <Button size="small" variant="quiet" icon={Download}>
                Export
              </Button>
            </Toolbar>
          </div>
        </div>
      </div>
    </div>
  )
}

export const frameExamples: KitExample[] = [
  { title: 'TabStrip, Tab, Toolbar, Splitter', wide: true, show: Workspace },
  {
    title: 'Card',
    wide: true,
    // The cards differ in one or two props each, so the states can be compared: selected, with an
    // action, disabled, small and dashed. The third title is too long for a narrow column, and the
    // columns are at least 270 pixels wide and share what is left of the row.
    show: () => (
      <div className="grid grid-cols-[repeat(auto-fill,minmax(270px,1fr))] gap-3">
        <Card
          icon={Database}
          title="ZozorUD"
          selected
          detail={
            <>
              <Tag tone="mint">Local</Tag>SQLite · 2h ago
            </>
          }
          actions={<IconButton icon={ChevronDown} label="Databases" variant="primary" />}
        />
        <Card
          icon={Database}
          title="Warehouse"
          detail={
            <>
              <Tag tone="amber">Production</Tag>SQL Server · 1d ago
            </>
          }
          actions={<IconButton icon={Plug} label="Connect" />}
        />
        <Card
          icon={Database}
          title="A web shop with a name that does not fit"
          detail={
            <>
              <Tag tone="sky">Staging</Tag>Sign in
            </>
          }
          actions={<IconButton icon={KeyRound} label="Sign in" />}
        />
        <Card icon={Database} title="Oracle Database" detail="Thin Driver · Service Name" disabled />
        <Card size="small" icon={Database} title="PostgreSQL" detail="Standard & SSH Tunnel" />
        <Card
          size="small"
          icon={FileSpreadsheet}
          title="Drop files here"
          detail="Open a project or query local files"
          dashed
        />
      </div>
    ),
  },
  {
    title: 'Tabs',
    // Counts are optional: the first two tabs carry one and the other two leave it out. The held
    // value starts at columns, which has to equal a tab's value, and the setter receives the value
    // of the tab that is picked.
    show: () => (
      <Held from="columns">
        {(tab, setTab) => (
          <Tabs
            aria-label="Table details"
            value={tab}
            onChange={setTab}
            tabs={[
              { value: 'columns', label: 'Columns', count: 12 },
              { value: 'keys', label: 'Keys', count: 3 },
              { value: 'ddl', label: 'DDL' },
              { value: 'triggers', label: 'Triggers', disabled: true },
            ]}
          />
        )}
      </Held>
    ),
  },
]
