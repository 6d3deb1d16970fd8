/*
 * Shows the open and save dialogs on top of an invented file tree, so no real disk is read. The
 * tree is built once when the module loads and turned into the files object that both dialogs
 * receive. Each dialog answers with a path or null through one shared close function, which
 * unmounts it and shows the result under the buttons.
 */
import { useState } from 'react'
import type { FolderEntry } from '@/bridge/shell'
import { OpenFileDialog } from '@/frontend/shell/fileDialog/OpenFileDialog'
import { SaveFileDialog } from '@/frontend/shell/fileDialog/SaveFileDialog'
import { createMadeUpFiles, file, type Tree } from '@/frontend/shell/testing/madeUpFiles'
import { Button } from '@/frontend/ui/Button'
import type { KitExample } from './KitPage'
import { Row } from './layout'

const home = '/home/ada'
const documents = `${home}/Documents`
const readings = `${documents}/Sensor readings`

/**
 * Takes fractions too: 0.35 days is 8.4 hours ago. Ages count from the moment the module loads,
 * and the result is an ISO string in UTC.
 */
const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString()

/**
 * The readings folder picks from this list with at % 4, so that 4 has to change along with the
 * number of years here. For at = 7 the entry is reading 2026 00007.json: 7 % 4 is 3, 7 % 7 is 0
 * and so not csv, the size is 55,433 bytes, and the age is 0.35 days.
 */
const years = [2023, 2024, 2025, 2026]

/**
 * Keys are full folder paths. A value is the array of files in that folder, or a string with the
 * message for a folder that cannot be read. The arrays hold files only, so a subfolder appears
 * solely as a key of its own, and each level of the deep Projects path has one. The readings
 * folder holds 20,000 entries, enough to show how a dialog copes with a very long list.
 */
const tree: Tree = {
  '/': [],
  '/home': [],
  '/etc': [],
  '/lost+found': 'You have no permission for "/lost+found".',
  [home]: [file(home, '.bashrc', 3771, daysAgo(900)), file(home, 'notes.txt', 812, daysAgo(12))],
  [`${home}/.config`]: [],
  [`${home}/Downloads`]: [
    file(
      `${home}/Downloads`,
      'Harbour-2026-quarterly-revenue-by-region-and-segment-final-reviewed-(2).xlsx',
      1_482_004,
      daysAgo(0),
    ),
  ],
  [documents]: [
    file(documents, 'Orders.sqlite', 48_234_496, daysAgo(0)),
    file(documents, 'Customers.csv', 182_044, daysAgo(1)),
    file(documents, 'Monthly revenue.csv', 9_204, daysAgo(3)),
    file(documents, 'Budget 2026.xlsx', 640_221, daysAgo(20)),
    file(documents, 'Budget 2025.xlsx', 598_130, daysAgo(380)),
    file(documents, 'Warehouse.accdb', 2_147_483_648, daysAgo(64)),
    file(documents, 'Targets.json', 4_096, daysAgo(90)),
    file(documents, 'cleanup.sql', 733, daysAgo(5)),
    file(documents, 'Board meeting.pdf', 2_904_113, daysAgo(33)),
    file(
      documents,
      'Regional revenue of all stores and online channels, corrected after the audit of March 2026 (draft 12).csv',
      73_220,
      daysAgo(41),
    ),
  ],
  [`${documents}/Archive`]: [],
  [`${documents}/Projects`]: [],
  [`${documents}/Projects/Harbour migration/Exports/Quarterly figures/By region and segment`]: [],
  [`${documents}/Projects/Harbour migration/Exports/Quarterly figures`]: [],
  [`${documents}/Projects/Harbour migration/Exports`]: [],
  [`${documents}/Projects/Harbour migration`]: [],
  [readings]: Array.from(
    { length: 20_000 },
    (_, at): FolderEntry =>
      file(
        readings,
        `reading ${years[at % 4]} ${String(at).padStart(5, '0')}.${at % 7 ? 'csv' : 'json'}`,
        (at * 7919) % 900_000,
        daysAgo(at / 20),
      ),
  ),
}

const files = createMadeUpFiles(tree, home)

/**
 * Extensions are written without a dot, and the asterisk stands for every file.
 */
const dataFiles = [
  { name: 'Supported Data Files', extensions: ['sqlite', 'db', 'xlsx', 'csv', 'tsv', 'accdb', 'mdb'] },
  { name: 'SQLite Databases', extensions: ['sqlite', 'sqlite3', 'db', 'db3'] },
  { name: 'All Files', extensions: ['*'] },
]

const exportFormats = [
  { name: 'CSV (Comma-Separated Values) (*.csv)', extensions: ['csv'] },
  { name: 'Excel Workbook (*.xlsx)', extensions: ['xlsx'] },
]

const FileDialogExamples = () => {
  const [open, setOpen] = useState<'open' | 'save' | null>(null)
  const [answer, setAnswer] = useState('Nothing chosen yet')
  // Null means the dialog was left without a choice and is shown as Cancelled; any other answer is
  // the chosen path.
  const close = (path: string | null) => {
    setOpen(null)
    setAnswer(path ?? 'Cancelled')
  }
  return (
    <>
      <Row>
        <Button onClick={() => setOpen('open')}>Open a file…</Button>
        <Button onClick={() => setOpen('save')}>Save as…</Button>
      </Row>
      <p className="wrap-anywhere mt-2 text-muted text-sm">{answer}</p>
      {open === 'open' && (
        <OpenFileDialog
          options={{ title: 'Open a data file', filters: dataFiles }}
          files={files}
          onAnswer={close}
        />
      )}
      {open === 'save' && (
        <SaveFileDialog
          options={{ title: 'Export results', filters: exportFormats, defaultPath: 'Monthly revenue.csv' }}
          files={files}
          onAnswer={close}
        />
      )}
    </>
  )
}

export const fileDialogExamples: KitExample[] = [{ title: 'File dialogs', show: FileDialogExamples }]
