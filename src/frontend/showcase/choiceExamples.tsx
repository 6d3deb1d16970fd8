/*
 * Shows the controls that pick from a fixed set of values or a range, as a list of titled examples
 * that each render on demand through show. The controls are controlled: Held starts from its from
 * value and gives its child function the current value and a setter, which go straight into the
 * control. Controls inside one Held therefore move together, while separate Helds are independent.
 * The option lists live at module level, so their objects keep the same identity between renders.
 */
import {
  ChartArea,
  ChartColumn,
  ChartLine,
  ChartPie,
  ChartScatter,
  Globe,
  LayoutGrid,
  Rows3,
  Table2,
} from 'lucide-react'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { ColorSwatches } from '@/frontend/ui/ColorSwatches'
import { Field } from '@/frontend/ui/Field'
import { RadioGroup } from '@/frontend/ui/RadioGroup'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Slider } from '@/frontend/ui/Slider'
import { Switch } from '@/frontend/ui/Switch'
import { TilePicker } from '@/frontend/ui/TilePicker'
import type { KitExample } from './KitPage'
import { Held, Row, Rows } from './layout'

const roles = [
  { value: 'developer', label: 'Developer' },
  { value: 'analyst', label: 'Analyst' },
  { value: 'dba', label: 'DBA' },
]

/**
 * The disabled entry gives the control an option that is listed but not meant to be picked, next
 * to two that are.
 */
const layouts = [
  { value: 'grid', label: 'Grid', icon: LayoutGrid },
  { value: 'rows', label: 'Rows', icon: Rows3 },
  { value: 'table', label: 'Table', icon: Table2, disabled: true },
]

const charts = [
  { value: 'column', label: 'Column', icon: ChartColumn },
  { value: 'line', label: 'Line', icon: ChartLine },
  { value: 'area', label: 'Area', icon: ChartArea },
  { value: 'scatter', label: 'Scatter', icon: ChartScatter },
  { value: 'pie', label: 'Pie', icon: ChartPie },
  { value: 'map', label: 'Pin Map', icon: Globe, disabled: true },
]

/**
 * The values are CSS variable references, not colours: number 3 gives var(--chart-series-3),
 * labelled Series 3. The browser resolves them where they are used, so the swatches follow the
 * painted theme without this list being rebuilt.
 */
const series = [1, 2, 3, 4, 5, 6, 7, 8].map((number) => ({
  value: `var(--chart-series-${number})`,
  label: `Series ${number}`,
}))

export const choiceExamples: KitExample[] = [
  {
    title: 'SegmentedControl',
    // The three layout controls share one Held, so a pick in one shows in the other two, which
    // makes the text, icon and small icon forms easy to compare. The role control has a Held of
    // its own and is not affected.
    show: () => (
      <Rows>
        <Held from="developer">
          {(role, setRole) => (
            <SegmentedControl aria-label="Role" options={roles} value={role} onChange={setRole} />
          )}
        </Held>
        <Held from="grid">
          {(layout, setLayout) => (
            <Row>
              <SegmentedControl aria-label="Layout" options={layouts} value={layout} onChange={setLayout} />
              <SegmentedControl
                aria-label="Layout"
                options={layouts}
                value={layout}
                onChange={setLayout}
                iconsOnly
              />
              <SegmentedControl
                aria-label="Layout"
                options={layouts}
                value={layout}
                onChange={setLayout}
                size="small"
                iconsOnly
              />
            </Row>
          )}
        </Held>
      </Rows>
    ),
  },
  {
    title: 'Checkbox',
    // The second box names its type because 'mixed' alone does not cover the booleans that come
    // back once the box is clicked. It starts as mixed, and the type lets the setter take true or
    // false after that. The disabled box has no state to hold, so its handler is empty.
    show: () => (
      <div className="grid gap-1.5">
        <Held from={true}>
          {(on, setOn) => (
            <Checkbox checked={on} onChange={setOn}>
              Encrypt
            </Checkbox>
          )}
        </Held>
        <Held<boolean | 'mixed'> from="mixed">
          {(on, setOn) => (
            <Checkbox checked={on} onChange={setOn}>
              All tables
            </Checkbox>
          )}
        </Held>
        <Held from={false}>
          {(on, setOn) => (
            <Checkbox checked={on} onChange={setOn} hint="Asks before every change">
              Read only
            </Checkbox>
          )}
        </Held>
        <Checkbox checked onChange={() => {}} disabled>
          Disabled
        </Checkbox>
      </div>
    ),
  },
  {
    title: 'RadioGroup',
    // The starting value has to equal the value of one of the options, here password, for a choice
    // to be marked from the start.
    show: () => (
      <Held from="password">
        {(way, setWay) => (
          <RadioGroup
            aria-label="Sign in with"
            value={way}
            onChange={setWay}
            options={[
              { value: 'password', label: 'Password', hint: 'Kept in the keychain' },
              { value: 'key', label: 'Private key', hint: 'A file on this machine' },
            ]}
          />
        )}
      </Held>
    ),
  },
  {
    title: 'Switch, Slider, ColorSwatches in inline fields',
    // The opacity is held as a plain number from 0 to 100, and the percent sign exists only in the
    // formatted text: 60 is shown as 60%. The colour starts from the first series entry; the
    // fallback after it satisfies the type of an index access and is not reached while the list
    // has entries.
    show: () => (
      <div className="max-w-70">
        <Held from={true}>
          {(on, setOn) => (
            <Field inline label="Legend">
              <Switch checked={on} onChange={setOn} />
            </Field>
          )}
        </Held>
        <Held from={false}>
          {(on, setOn) => (
            <Field inline label="Smooth line">
              <Switch checked={on} onChange={setOn} />
            </Field>
          )}
        </Held>
        <Field inline label="Data labels" hint="This chart has none.">
          <Switch checked={false} onChange={() => {}} disabled />
        </Field>
        <Held from={60}>
          {(share, setShare) => (
            <Field inline label="Opacity">
              <Slider
                className="w-42"
                value={share}
                onChange={setShare}
                min={0}
                max={100}
                format={(n) => `${n}%`}
              />
            </Field>
          )}
        </Held>
        <Held from={series[0]?.value ?? ''}>
          {(color, setColor) => (
            <Field inline label="Colour">
              <ColorSwatches colors={series} value={color} onChange={setColor} />
            </Field>
          )}
        </Held>
      </div>
    ),
  },
  {
    title: 'TilePicker',
    // The fixed narrow width makes the six tiles share a small space, much as they would in a side
    // panel.
    show: () => (
      <div className="w-56">
        <Held from="line">
          {(chart, setChart) => (
            <TilePicker aria-label="Chart type" options={charts} value={chart} onChange={setChart} />
          )}
        </Held>
      </div>
    ),
  },
]
