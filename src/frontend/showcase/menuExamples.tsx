import {
  ChartColumn,
  Code,
  Copy,
  Database,
  Filter,
  Pencil,
  Play,
  Plus,
  RefreshCw,
  Save,
  Star,
  Table2,
  Trash2,
} from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { ListRow } from '@/frontend/ui/ListRow'
import { useContextMenu } from '@/frontend/ui/overlay/ContextMenu'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { MenuBar } from '@/frontend/ui/overlay/MenuBar'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { Popover } from '@/frontend/ui/overlay/Popover'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { TextField } from '@/frontend/ui/TextField'
import type { KitExample } from './KitPage'

const nothing = () => {}

const tableEntries: MenuEntries = [
  { label: 'Open', icon: Table2, shortcut: 'Enter', onSelect: nothing },
  { label: 'Query in SQL editor', icon: Code, shortcut: 'CmdOrCtrl+E', onSelect: nothing },
  {
    kind: 'menu',
    label: 'Visualize as',
    icon: ChartColumn,
    entries: [
      { label: 'Column', onSelect: nothing },
      { label: 'Line', onSelect: nothing },
      { label: 'Scatter', onSelect: nothing },
      {
        kind: 'menu',
        label: 'Map',
        entries: [
          { label: 'Regions', onSelect: nothing },
          { label: 'Pins', disabled: 'The table has no coordinates', onSelect: nothing },
        ],
      },
    ],
  },
  { kind: 'separator' },
  { label: 'Add to favorites', icon: Star, onSelect: nothing },
  { label: 'Copy name', icon: Copy, shortcut: 'CmdOrCtrl+C', onSelect: nothing },
  {
    label: 'Rename',
    icon: Pencil,
    shortcut: 'F2',
    disabled: 'The connection is read-only',
    onSelect: nothing,
  },
  { kind: 'separator' },
  { label: 'Drop table', icon: Trash2, danger: true, shortcut: 'Delete', onSelect: nothing },
]

const ViewMenu = () => {
  const [density, setDensity] = useState('Compact')
  return (
    <Menu
      trigger={<Button menu>View</Button>}
      entries={[
        { kind: 'heading', label: 'Density' },
        ...['Compact', 'Normal', 'Relaxed'].map((label) => ({
          kind: 'radio' as const,
          label,
          checked: density === label,
          onSelect: () => setDensity(label),
        })),
      ]}
    />
  )
}

const ContextMenuList = () => {
  const menu = useContextMenu()
  return (
    <div className="w-60">
      {['Customers', 'Orders', 'Products'].map((name) => (
        <ListRow
          key={name}
          icon={Table2}
          onClick={nothing}
          onContextMenu={(event) => menu.open(event, tableEntries)}
        >
          {name}
        </ListRow>
      ))}
      {menu.view}
    </div>
  )
}

const barMenus = [
  {
    label: 'File',
    entries: [
      { label: 'New query', shortcut: 'CmdOrCtrl+N', onSelect: nothing },
      { label: 'Open project…', shortcut: 'CmdOrCtrl+O', onSelect: nothing },
      {
        kind: 'menu' as const,
        label: 'Open recent',
        entries: ['Q4 targets', 'Web shop', 'Warehouse'].map((label) => ({ label, onSelect: nothing })),
      },
      { kind: 'separator' as const },
      { label: 'Save', shortcut: 'CmdOrCtrl+S', onSelect: nothing },
      { label: 'Save as…', shortcut: 'CmdOrCtrl+Shift+S', onSelect: nothing },
    ],
  },
  {
    label: 'Edit',
    entries: [
      { label: 'Undo', shortcut: 'CmdOrCtrl+Z', onSelect: nothing },
      { label: 'Redo', shortcut: 'CmdOrCtrl+Shift+Z', disabled: true, onSelect: nothing },
    ],
  },
  { label: 'View', entries: [{ label: 'Full screen', shortcut: 'F11', onSelect: nothing }] },
  { label: 'Help', entries: [{ label: 'Keyboard shortcuts', onSelect: nothing }] },
]

const FilterPopover = () => {
  const [least, setLeast] = useState('100')
  return (
    <Popover label="Filter rows" trigger={<Button icon={Filter}>Filter</Button>} className="w-64 p-3">
      {(close) => (
        <div className="flex flex-col gap-3">
          <TextField aria-label="At least" value={least} onChange={setLeast} />
          <div className="flex justify-end gap-2">
            <Button variant="quiet" onClick={close}>
              Clear
            </Button>
            <Button variant="primary" onClick={close}>
              Apply
            </Button>
          </div>
        </div>
      )}
    </Popover>
  )
}

export const menuExamples: KitExample[] = [
  {
    title: 'Menu',
    show: () => (
      <div className="flex gap-2">
        <Menu trigger={<Button menu>Table</Button>} entries={tableEntries} />
        <ViewMenu />
        <Menu
          trigger={<IconButton icon={Plus} label="New" />}
          entries={[
            { label: 'Query', icon: Code, onSelect: nothing },
            { label: 'Insight', icon: ChartColumn, onSelect: nothing },
            { label: 'Connection', icon: Database, onSelect: nothing },
          ]}
        />
      </div>
    ),
  },
  { title: 'Menu bar', show: () => <MenuBar menus={barMenus} /> },
  { title: 'Context menu', show: ContextMenuList },
  { title: 'Popover', show: FilterPopover },
  {
    title: 'Tooltip',
    show: () => (
      <div className="flex gap-1">
        <Tooltip text="Run" shortcut="CmdOrCtrl+Enter">
          <Button icon={Play}>Run</Button>
        </Tooltip>
        <Tooltip text="Save to the library" shortcut="CmdOrCtrl+S">
          <Button icon={Save}>Save</Button>
        </Tooltip>
        <Tooltip text="Reads the rows again from the database and keeps your own columns and totals">
          <Button icon={RefreshCw}>Refresh</Button>
        </Tooltip>
      </div>
    ),
  },
]
