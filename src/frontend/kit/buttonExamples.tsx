/*
 * Examples of buttons and of the small parts that go with them, as entries that the kit page draws
 * in this order. Most states are fixed by props, so that they can be compared at a glance. What
 * has to react to a press is a small component of its own with local state, placed among the fixed
 * ones.
 */
import {
  Database,
  Download,
  Play,
  Plus,
  RefreshCw,
  Settings,
  Sparkles,
  Star,
  Table2,
  Trash2,
} from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Card } from '@/frontend/ui/Card'
import { Count } from '@/frontend/ui/Count'
import { IconButton } from '@/frontend/ui/IconButton'
import { Kbd } from '@/frontend/ui/Kbd'
import { Spinner } from '@/frontend/ui/Spinner'
import { Tag } from '@/frontend/ui/Tag'
import type { KitExample } from './KitPage'
import { Row, Rows } from './Rows'

/**
 * A component of its own because it holds state: the list below is built once at module level,
 * where no hook may be called.
 */
const Pressable = () => {
  // Starts pressed, so that this look is there before the first click.
  const [on, setOn] = useState(true)
  return <IconButton icon={Star} label="Favourite" pressed={on} onClick={() => setOn(!on)} />
}

/**
 * Shows the change into the busy state and back, which the fixed `busy` buttons can't.
 */
const Busy = () => {
  const [busy, setBusy] = useState(false)
  const run = () => {
    setBusy(true)
    // Nothing is really run: the timer alone ends the busy state, 1.8 seconds after the press.
    setTimeout(() => setBusy(false), 1800)
  }
  return (
    <Button busy={busy} onClick={run}>
      Press for work
    </Button>
  )
}

/**
 * The page uses the titles as React keys, so they must differ across all the example lists, not
 * just in this one.
 */
export const buttonExamples: KitExample[] = [
  {
    title: 'Button',
    // The rows go from standard size through small to disabled and busy. The narrow box at the end
    // forces a label that is longer than its button has room for.
    show: () => (
      <Rows>
        <Row>
          <Button variant="primary" icon={Play} shortcut="CmdOrCtrl+Enter">
            Run
          </Button>
          <Button>Save</Button>
          <Button icon={Sparkles}>Ask AI</Button>
          <Button variant="quiet">Export</Button>
          <Button variant="danger" icon={Trash2}>
            Delete
          </Button>
        </Row>
        <Row>
          <Button variant="primary" size="small">
            Apply
          </Button>
          <Button size="small" icon={Plus}>
            Add filter
          </Button>
          <Button size="small" variant="quiet">
            Clear all
          </Button>
          <Button size="small" menu>
            New
          </Button>
          <Button size="small" variant="quiet" menu>
            5,000 rows
          </Button>
        </Row>
        <Row>
          <Button variant="primary" disabled icon={Play}>
            Run
          </Button>
          <Button disabled>Save</Button>
          <Button variant="quiet" disabled>
            Export
          </Button>
          <Button variant="primary" busy icon={Play}>
            Run
          </Button>
          <Button busy>Save</Button>
          <Busy />
        </Row>
        <div className="w-40">
          <Button icon={Database}>A name much longer than its room</Button>
        </div>
      </Rows>
    ),
  },
  {
    title: 'IconButton',
    // The empty span only sets the small buttons apart from those of standard size.
    show: () => (
      <Rows>
        <Row>
          <IconButton icon={Settings} label="Settings" shortcut="CmdOrCtrl+," />
          <Pressable />
          <IconButton icon={RefreshCw} label="Refresh" busy />
          <IconButton icon={Download} label="Download" disabled />
          <IconButton icon={Plus} label="Add" variant="standard" />
          <IconButton icon={Plus} label="Add" variant="primary" />
          <span className="w-2" />
          <IconButton size="small" icon={Settings} label="Settings" />
          <IconButton size="small" icon={Star} label="Favourite" pressed />
          <IconButton size="small" icon={Plus} label="Add" variant="standard" />
          <IconButton size="small" icon={Plus} label="Add" variant="primary" />
        </Row>
      </Rows>
    ),
  },
  {
    title: 'Kbd, Tag, Count, Spinner',
    // The second spinner gets its size and colour by class name. The two counts show one digit and
    // four.
    show: () => (
      <Rows>
        <Row>
          <Kbd keys="CmdOrCtrl+K" />
          <Kbd keys="CmdOrCtrl+Shift+Enter" />
          <Kbd keys="Escape" />
          <Kbd keys="Alt+Up" />
          <Spinner />
          <Spinner className="size-5 text-accent" />
        </Row>
        <Row>
          <Tag>Draft</Tag>
          <Tag tone="sky">Staging</Tag>
          <Tag tone="mint">Local</Tag>
          <Tag tone="amber">Production</Tag>
          <Tag tone="rose">Failed</Tag>
          <Count value={5} />
          <Count value={3600} />
        </Row>
      </Rows>
    ),
  },
  {
    title: 'Card',
    wide: true,
    // Columns are at least 250px wide and share what is left over. With gaps of 12px the three
    // cards stand in one row from 3 × 250 + 2 × 12 = 774px on, and wrap below that.
    show: () => (
      <div className="grid grid-cols-[repeat(auto-fit,minmax(250px,1fr))] gap-3">
        <Card
          icon={Database}
          title="ZozorUD"
          selected
          detail={
            <>
              <Tag tone="mint">Local</Tag>SQLite · 2h ago
            </>
          }
          actions={<IconButton icon={Play} label="Open" variant="primary" />}
        />
        <Card
          icon={Database}
          title="SQL Server / Azure SQL and a long name"
          detail="T-SQL · Entra ID & SQL Auth"
        />
        <Card icon={Table2} title="Drop files" detail="Open a project or query local files" dashed />
      </div>
    ),
  },
]
