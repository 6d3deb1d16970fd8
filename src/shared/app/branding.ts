/** Names and dates the program. Both processes read it. */
export const APP_BRANDING = {
  productName: 'Tessarel',
  appId: 'app.tessarel.tessarel',
  tagline: 'The data workbench that stays on your computer',
  description:
    'Query, chart and build dashboards from SQL Server, PostgreSQL, MySQL, Oracle, SQLite, Excel, CSV and Access, right on your own computer. No account. Your data never leaves your machine.',
  /** Names the data directory, and begins every key that the page stores. */
  storageNamespace: 'vorlund',
  version: '2026-12-12',
  editionLabel: '100% Local · Zero Telemetry',
  publisher: {
    authorName: 'the Tessarel team',
    companyName: 'Calderine',
    /** A reserved domain until there is a mailbox, so that no stranger gets the feedback. */
    feedbackEmail: 'feedback@tessarel.example',
  },
} as const

export type AppBranding = typeof APP_BRANDING
