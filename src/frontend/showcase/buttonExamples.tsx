/*
 * Supplies the kit page's sections for buttons, tags, counts, keys, icon tiles and pills. Each
 * entry pairs a title with a function that lays out the variants in rows, and the page renders
 * that function as a component. Most controls are fixed in one state; those wrapped in Held get a
 * value and its setter, so they can change when clicked. From KitPage only a type is imported,
 * which keeps the two modules from depending on each other at run time.
 */
import {
  Calendar,
  ChevronDown,
  Database,
  Download,
  Hash,
  Play,
  Plus,
  RefreshCw,
  Settings,
  Sparkles,
  Star,
  Trash2,
  Type,
} from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import { ButtonGroup } from '@/frontend/ui/ButtonGroup'
import { Count } from '@/frontend/ui/Count'
import { IconButton } from '@/frontend/ui/IconButton'
import { IconTile } from '@/frontend/ui/IconTile'
import { Kbd } from '@/frontend/ui/Kbd'
import { Pill } from '@/frontend/ui/Pill'
import { Spinner } from '@/frontend/ui/Spinner'
import { Tag } from '@/frontend/ui/Tag'
import type { KitExample } from './KitPage'
import { Held, Row, Rows } from './layout'

/**
 * The page keeps this order, and uses the titles as keys, so a new entry needs a title that no
 * other example has.
 */
export const buttonExamples: KitExample[] = [
  {
    title: 'Button',
    // The rows go from variants to menus, small sizes, disabled and busy buttons. The narrow span
    // around one button forces a label that is wider than its room, to show how the button copes
    // with it.
    show: () => (
      <Rows>
        <Row>
          <Button variant="primary" icon={Play} shortcut="CmdOrCtrl+Enter">
            Run
          </Button>
          <Button>Save</Button>
          <Button variant="quiet">Export</Button>
        </Row>
        <Row>
          <Button icon={Sparkles}>Ask AI</Button>
          <Button menu>New</Button>
          <Button variant="danger">Delete</Button>
        </Row>
        <Row>
          <Button variant="quiet" menu>
            5,000 rows
          </Button>
          <span className="flex w-26">
            <Button icon={Database}>Too long for its room</Button>
          </span>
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
          <Button size="small" variant="danger" icon={Trash2}>
            Drop
          </Button>
        </Row>
        <Row>
          <Button variant="primary" disabled>
            Run
          </Button>
          <Button disabled>Save</Button>
          <Button variant="quiet" disabled>
            Export
          </Button>
          <Button variant="danger" disabled>
            Delete
          </Button>
        </Row>
        <Row>
          <Held from={false}>
            {(busy, setBusy) => (
              <Button
                variant="primary"
                icon={Play}
                busy={busy}
                onClick={() => {
                  // Held keeps the flag, since this function has no state of its own. The button
                  // is busy from the click until the timer below ends it.
                  setBusy(true)
                  // After 1.6 seconds the button returns to its first state, so it can be tried
                  // again without a reload.
                  setTimeout(() => setBusy(false), 1600)
                }}
              >
                Try busy
              </Button>
            )}
          </Held>
          <Button icon={RefreshCw} busy>
            Refresh
          </Button>
          <Button busy>Save</Button>
        </Row>
      </Rows>
    ),
  },
  {
    title: 'ButtonGroup',
    // Each group joins a text button to an icon button with a matching variant: primary with
    // primary, and the plain button with "standard". The variant is named on the second icon
    // button because the icon buttons in the next section show what they look like without one.
    show: () => (
      <Row>
        <ButtonGroup>
          <Button variant="primary" icon={Play}>
            Run
          </Button>
          <IconButton variant="primary" icon={ChevronDown} label="More ways to run" />
        </ButtonGroup>
        <ButtonGroup>
          <Button>Export</Button>
          <IconButton variant="standard" icon={ChevronDown} label="More formats" />
        </ButtonGroup>
      </Row>
    ),
  },
  {
    title: 'IconButton',
    // Both sizes run through the same row, so a state added here appears in each. The "as const"
    // keeps the sizes as literal types, which a plain array would widen to string. The star starts
    // pressed and each click inverts it, while the disabled and busy buttons stay as they are.
    show: () => (
      <Rows>
        {(['normal', 'small'] as const).map((size) => (
          <Row key={size}>
            <IconButton size={size} icon={Settings} label="Settings" shortcut="CmdOrCtrl+," />
            <Held from={true}>
              {(on, setOn) => (
                <IconButton
                  size={size}
                  icon={Star}
                  label="Favourite"
                  pressed={on}
                  onClick={() => setOn(!on)}
                />
              )}
            </Held>
            <IconButton size={size} icon={Download} label="Download" disabled />
            <IconButton size={size} icon={RefreshCw} label="Refresh" busy />
            <IconButton size={size} icon={Plus} label="Add" variant="standard" />
            <IconButton size={size} icon={Plus} label="Add" variant="primary" />
          </Row>
        ))}
      </Rows>
    ),
  },
  {
    title: 'Tag, Count, Kbd, IconTile, Spinner',
    // The numbers 5 and 3600 show a count with one digit and one with four. The key names are
    // written as shortcut texts, with "CmdOrCtrl" where the modifier depends on the platform. One
    // spinner and one icon tile are given without a size, next to others that set it.
    show: () => (
      <Rows>
        <Row>
          <Tag>View</Tag>
          <Tag tone="sky">Beta</Tag>
          <Tag tone="mint">Local</Tag>
          <Tag tone="amber">Production</Tag>
          <Tag tone="rose">Failed</Tag>
        </Row>
        <Row>
          <Count value={5} />
          <Count value={3600} />
          <Kbd keys="CmdOrCtrl+K" />
          <Kbd keys="Alt+Up" />
          <Kbd keys="Escape" />
          <Spinner />
          <Spinner className="size-5 text-accent" />
        </Row>
        <Row>
          <IconTile icon={Database} size="large" />
          <IconTile icon={Database} />
          <IconTile icon={Hash} tone="mint" size="small" />
          <IconTile icon={Calendar} tone="amber" size="small" />
          <IconTile icon={Type} size="small" />
        </Row>
      </Rows>
    ),
  },
  {
    title: 'Pill',
    // The empty handlers do nothing when clicked; they are passed so that pills with a click
    // action, a remove action, both or neither stand side by side. The last pill sits in a fixed
    // width that its text exceeds, with a remove handler as well, so that long text and the button
    // compete for room.
    show: () => (
      <Rows>
        <Row>
          <Pill>Paid</Pill>
          <Pill onRemove={() => {}}>Segment: SMB</Pill>
          <Pill onClick={() => {}} onRemove={() => {}}>
            Status: Paid, +1
          </Pill>
        </Row>
        <Row>
          <Pill tone="amber" icon={Calendar} onClick={() => {}} menu>
            OrderDate · Month
          </Pill>
          <Pill tone="mint" icon={Hash} onClick={() => {}} onRemove={() => {}}>
            SUM(Revenue)
          </Pill>
          <Pill tone="sky" icon={Type}>
            Segment
          </Pill>
        </Row>
        <span className="flex w-44">
          <Pill tone="sky" icon={Type} onRemove={() => {}}>
            A name that is much longer than the shelf
          </Pill>
        </span>
      </Rows>
    ),
  },
]
