import { Plus, Star, Table2, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { type DataColumn, DataTable } from '@/frontend/ui/DataTable'
import { IconButton } from '@/frontend/ui/IconButton'
import { ListRow } from '@/frontend/ui/ListRow'
import { roving } from '@/frontend/ui/roving'
import { Section } from '@/frontend/ui/Section'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { KitExample } from './KitPage'
import { Rows } from './layout'

const tables = [
  { name: 'Customers', rows: 260 },
  { name: 'Orders', rows: 1240 },
  { name: 'OrderItems', rows: 3600 },
  { name: 'Orders waiting for a second approval', rows: 50 },
]

const Sidebar = () => {
  const [open, setOpen] = useState(true)
  const [selected, setSelected] = useState('Orders')
  return (
    <div className="w-60 rounded-lg bg-shell px-2 pt-1 pb-2" {...roving('vertical')}>
      <Section
        title="Tables"
        count={tables.length}
        open={open}
        onToggle={setOpen}
        actions={<IconButton icon={Plus} label="New table" size="small" />}
      >
        {tables.map(({ name, rows }) => (
          <ListRow
            key={name}
            icon={Table2}
            badge={rows.toLocaleString('en-US')}
            selected={selected === name}
            onClick={() => setSelected(name)}
            actions={
              <>
                <IconButton icon={Star} label="Favourite" size="small" />
                <IconButton icon={Trash2} label="Drop" size="small" />
              </>
            }
          >
            {name}
          </ListRow>
        ))}
      </Section>
    </div>
  )
}

interface Month {
  month: string
  state: string
  orders: number
  revenue: number
}

const months: Month[] = [
  { month: '2026-11', state: 'Open', orders: 41, revenue: 118000 },
  { month: '2026-10', state: 'Closed', orders: 34, revenue: 115286.63 },
  { month: '2026-09', state: 'Closed', orders: 40, revenue: 112573.26 },
  { month: '2026-08', state: 'Closed, but waiting for a late invoice', orders: 33, revenue: 109859.89 },
  { month: '2026-07', state: 'Closed', orders: 39, revenue: 107146.52 },
  { month: '2026-06', state: 'Closed', orders: 32, revenue: 99006.41 },
]

const columns: DataColumn<Month>[] = [
  { title: 'Month', cell: ({ month }) => month },
  { title: 'State', cell: ({ state }) => <Truncate className="max-w-24">{state}</Truncate> },
  { title: 'Orders', cell: ({ orders }) => orders, numeric: true },
  {
    title: 'Revenue',
    cell: ({ revenue }) => revenue.toLocaleString('en-US', { minimumFractionDigits: 2 }),
    numeric: true,
  },
]

export const listExamples: KitExample[] = [
  { title: 'Section, ListRow', show: Sidebar },
  {
    title: 'DataTable',
    show: () => (
      <DataTable
        aria-label="Months"
        className="h-42"
        columns={columns}
        rows={months}
        rowKey={(row) => row.month}
      />
    ),
  },
  {
    title: 'Truncate, TruncateMiddle',
    show: () => (
      <Rows>
        <Truncate className="w-64 text-secondary">
          Rest the pointer here to read the whole of this long line.
        </Truncate>
        <TruncateMiddle className="w-64 text-secondary">
          archive_2019_warehouse_stock_movements_01
        </TruncateMiddle>
      </Rows>
    ),
  },
]
