/*
 * Examples of lists and of the messages that stand in or above them. The sidebar is a component
 * with state, as its sections, tree and selection answer to clicks; the empty state and the
 * callouts are fixed. All names and counts are sample text, and no list is read from anywhere.
 */
import { Database, Plus, Star, Table2, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { IconButton } from '@/frontend/ui/IconButton'
import { ListRow } from '@/frontend/ui/ListRow'
import { roving } from '@/frontend/ui/roving'
import { Section } from '@/frontend/ui/Section'
import type { KitExample } from './KitPage'
import { Rows } from './Rows'

/**
 * The attributes from `roving` go on the box around both sections, so one call serves the rows of
 * both.
 */
const Sidebar = () => {
  const [open, setOpen] = useState(true)
  // Belongs to the `main` row of the second section: while false, the `Orders` row below it isn't
  // drawn at all.
  const [tree, setTree] = useState(true)
  // Holds a name, not an index, so the names in the first section must differ; they are the React
  // keys too. The start value has to match one of them for a row to be selected at first. The
  // `Orders` row of the second section takes no part in this.
  const [selected, setSelected] = useState('Orders')
  return (
    <div className="w-60" {...roving('vertical')}>
      <Section
        title="Tables"
        count={4}
        open={open}
        onToggle={setOpen}
        actions={<IconButton icon={Plus} label="New table" size="small" />}
      >
        {['Customers', 'Orders', 'OrderItems', 'A table with a very long name indeed'].map((name) => (
          <ListRow
            key={name}
            icon={Table2}
            trailing="3,600"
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
      <Section title="Catalog" count={2}>
        <ListRow icon={Database} open={tree} onToggle={setTree}>
          main
        </ListRow>
        {tree && (
          <ListRow icon={Table2} depth={1} trailing="12">
            Orders
          </ListRow>
        )}
        <ListRow icon={Database} disabled>
          archive
        </ListRow>
      </Section>
    </div>
  )
}

/**
 * The titles serve as React keys on the page and must stay unique among all examples.
 */
export const listExamples: KitExample[] = [
  { title: 'Section, ListRow', show: Sidebar },
  {
    title: 'EmptyState',
    // Has the width of one column, unlike the callouts below, which take the whole row.
    show: () => (
      <EmptyState icon={Table2} title="No rows yet" actions={<Button variant="primary">Run query</Button>}>
        Run a query and its rows appear here.
      </EmptyState>
    ),
  },
  {
    title: 'Callout',
    wide: true,
    // One callout of each kind, with the optional parts spread over them: a title, a way to
    // dismiss, an action. Dismissing does nothing here, so the example stays in view.
    show: () => (
      <Rows>
        <Callout kind="info">The file changed on disk.</Callout>
        <Callout kind="success" title="Connected.">
          12 ms
        </Callout>
        <Callout kind="warning" onDismiss={() => {}}>
          This is a production connection.
        </Callout>
        <Callout kind="error" title="Query failed." action={<Button size="small">Retry</Button>}>
          near "FORM": syntax error
        </Callout>
      </Rows>
    ),
  },
]
