/*
 * Draws one icon per engine from a few shared shapes and looks it up by type. The icons are built
 * once, when the module loads, so each engine keeps the same component between renders. The
 * record's type makes the compiler ask for an icon when an engine is added.
 */
import { createLucideIcon, Database } from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'
import type { DataSourceType } from '@/shared/data/dataSourceType'

type Shapes = Parameters<typeof createLucideIcon>[1]

/**
 * The path data doubles as the React key, so one icon can't hold the same path twice.
 */
const path = (d: string): Shapes[number] => ['path', { d, key: d }]

/**
 * The key is the corner, so two boxes in one icon need different corners, as 3,3 and 3,13 in the
 * server rack.
 */
const box = (x: number, y: number, width: number, height: number): Shapes[number] => [
  'rect',
  { x, y, width, height, rx: 2, key: `${x} ${y}` },
]

/**
 * One stroke: the ellipse around y 5, down the left side to y 19, along the bottom arc and up the
 * right side.
 */
const DRUM = path('M3 5a9 3 0 0 0 18 0a9 3 0 0 0-18 0v14a9 3 0 0 0 18 0V5')
const SHEET = [
  path('M15 2H6a2 2 0 0 0-2 2v16a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2V7z'),
  path('M14 2v4a2 2 0 0 0 2 2h4'),
]

/** Servers are drums and racks, files are sheets; none is a logo. */
const ENGINE_ICONS: Record<DataSourceType, Icon> = {
  sqlserver: createLucideIcon('sqlserver', [
    box(3, 3, 18, 8),
    box(3, 13, 18, 8),
    path('M7 7h.01'),
    path('M7 17h.01'),
  ]),
  postgres: createLucideIcon('postgres', [DRUM, path('M3 12a9 3 0 0 0 18 0')]),
  mysql: createLucideIcon('mysql', [DRUM, path('M7 14.5c1.7-1.6 3.3-1.6 5 0s3.3 1.6 5 0')]),
  oracle: createLucideIcon('oracle', [
    path('M5 3a3 9 0 0 0 0 18a3 9 0 0 0 0-18h14a3 9 0 0 1 0 18H5'),
    path('M12 3a3 9 0 0 1 0 18'),
  ]),
  sqlite: createLucideIcon('sqlite', [
    box(3, 12, 18, 9),
    path('M3.4 12.8 6.6 5a2 2 0 0 1 1.8-1h7.2a2 2 0 0 1 1.8 1l3.2 7.8'),
    path('M7 16.5h.01'),
    path('M11 16.5h.01'),
  ]),
  excel: createLucideIcon('excel', [...SHEET, path('M8 12h8v6H8z'), path('M12 12v6'), path('M8 15h8')]),
  csv: createLucideIcon('csv', [
    ...SHEET,
    path('M8 13h1'),
    path('M8 17h1'),
    path('M12 13h4'),
    path('M12 17h4'),
  ]),
  access: createLucideIcon('access', [
    ...SHEET,
    path('M8 13a4 1.4 0 0 0 8 0a4 1.4 0 0 0-8 0v4a4 1.4 0 0 0 8 0v-4'),
  ]),
}

/** The icon of an engine, the same everywhere. A newer version may have stored an engine unknown here. */
export const getEngineIcon = (type: DataSourceType): Icon => ENGINE_ICONS[type] ?? Database
