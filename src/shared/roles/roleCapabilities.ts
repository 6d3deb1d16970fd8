/**
 * Names the switches that decide what the window offers and gives each its text for display. The
 * key list exists at run time as well as being the source of the key type, so that code reading
 * stored overrides can walk it and pick out the switches it knows. A record of capabilities must
 * hold every key to compile, but the list of texts is a plain array, where a forgotten key goes
 * unnoticed. A new switch therefore needs an entry in both lists and a value in the role presets.
 */
export const ROLE_CAPABILITY_KEYS = [
  'showSqlEditor',
  'showInsights',
  'showWorksheets',
  'showBrackwell',
  'showAiAssistant',
  'showProgrammability',
  'allowInlineCellEditing',
  'allowSchemaDdlTools',
  'showTechnicalSchemaHealth',
] as const

/**
 * The `as const` above keeps the literal names; without it this would widen to `string`, and
 * records keyed by it would no longer be checked for missing switches.
 */
export type RoleCapabilityKey = (typeof ROLE_CAPABILITY_KEYS)[number]

/** What the window offers at the moment. */
export type RoleCapabilities = Record<RoleCapabilityKey, boolean>

interface CapabilityMeta {
  key: RoleCapabilityKey
  label: string
  description: string
  /**
   * False for `showBrackwell` and `showAiAssistant`, which stand last in the list below.
   */
  featuredInPopover: boolean
}

/** In the order of the switches that the user sees. */
export const CAPABILITY_META: readonly CapabilityMeta[] = [
  {
    key: 'showSqlEditor',
    label: 'SQL Editor',
    description: 'Write and execute SQL queries, scripts, and DDL statements.',
    featuredInPopover: true,
  },
  {
    key: 'showInsights',
    label: 'Vuzuveru & Dashboards',
    description: 'Build interactive charts, pivot grids, KPI cards, and dashboards.',
    featuredInPopover: true,
  },
  {
    key: 'showWorksheets',
    label: 'Worksheets',
    description: 'Model query and table snapshots in an in-app spreadsheet with formulas and export.',
    featuredInPopover: true,
  },
  {
    key: 'showProgrammability',
    label: 'Procs, Funcs & Triggers',
    description: 'Browse stored procedures, functions, and triggers in the sidebar.',
    featuredInPopover: true,
  },
  {
    key: 'allowInlineCellEditing',
    label: 'Inline Cell Editing',
    description: 'Edit rows inline in the data grid with previewed transactional UPDATEs.',
    featuredInPopover: true,
  },
  {
    key: 'allowSchemaDdlTools',
    label: 'Table & Index Designer',
    description: 'Add columns, create indexes, and drop secondary indexes visually.',
    featuredInPopover: true,
  },
  {
    key: 'showTechnicalSchemaHealth',
    label: 'Schema Health & DDL',
    description: 'Show schema health advisories, entity relationship hubs, and DDL preview.',
    featuredInPopover: true,
  },
  {
    key: 'showBrackwell',
    label: 'Visual Brackwell',
    description: 'Build joins, filters, and aggregations visually without writing SQL.',
    featuredInPopover: false,
  },
  {
    key: 'showAiAssistant',
    label: 'AI Assistant',
    description: 'Private schema-only AI query assistant.',
    featuredInPopover: false,
  },
]
