/*
 * Lists the two files that accompany the ZozorUD sample, and finds them by id and on disk.
 */
import { join } from 'node:path'
import type { SampleQuickFile } from '@/shared/samples/sampleLibraryListing'
import { ZOZORUD_CSV_CONNECTION_ID, ZOZORUD_EXCEL_CONNECTION_ID } from '@/shared/samples/zozorUdIds'
import { getSamplesDir } from './samplesDir'

export interface QuickFile extends Pick<SampleQuickFile, 'connectionId' | 'name' | 'type' | 'description'> {
  /** A short id, by which it can be opened too. */
  alias: string
}

/** ZozorUD's companion files. Their names are those on disk. */
export const QUICK_FILES: readonly QuickFile[] = [
  {
    connectionId: ZOZORUD_EXCEL_CONNECTION_ID,
    alias: 'q4-targets',
    name: 'Q4_Targets.xlsx',
    type: 'excel',
    description: 'Multi-sheet Excel workbook with regional targets & quarterly budgets',
  },
  {
    connectionId: ZOZORUD_CSV_CONNECTION_ID,
    alias: 'regions-csv',
    name: 'regions.csv',
    type: 'csv',
    description: 'Lightweight CSV lookup table queried locally via DuckDB SQL',
  },
]

/**
 * Accepts the connection id or the alias, matched exactly and with case; any other id gives
 * undefined.
 */
export const findQuickFile = (id: string): QuickFile | undefined =>
  QUICK_FILES.find(({ connectionId, alias }) => id === connectionId || id === alias)

/**
 * Joins the samples folder and the file's name, so renaming an entry changes the path too. It
 * doesn't check that the file exists.
 */
export const getQuickFilePath = ({ name }: QuickFile): string => join(getSamplesDir(), name)
