/*
 * Writes the Excel and CSV files that accompany the sample database, and recognises a targets
 * workbook that may be replaced. Both writers hand the finished content to replaceFileSync.
 */
import { readFileSync } from 'node:fs'
import { describeWorkbook } from '@/backend/exports/workbook/describeWorkbook'
import { zipFiles } from '@/backend/exports/workbook/zipFiles'
import { replaceFileSync } from '@/backend/stores/replaceFileSync'
import { APP_BRANDING } from '@/shared/app/branding'
import { TARGET_SHEETS } from './targetSheets'

const REGIONS = `RegionCode,Region,Currency,TaxRatePct,RegionalDirector,Active
NA,"North America",USD,8.25,"Elena Vance",true
EU,EMEA,EUR,19.00,"Sofia Lindqvist",true
AP,APAC,JPY,10.00,"Kenji Takahashi",true
LA,LATAM,BRL,12.50,"Mateo Morales",true
`

/** The checksum of the regional targets as they were first written. */
const FIRST_TARGETS = 0x59_b9_98_5f

/** Whether the workbook is the program's own earlier one, and nobody has saved it since. */
export const holdsFirstTargets = (path: string): boolean => {
  const archive = readFileSync(path)
  // Each entry in a zip's central directory has 46 fixed bytes before its name. The directory
  // stands at the end of the archive, so the last occurrence of the name is the one in it.
  const entry = archive.lastIndexOf('xl/worksheets/sheet1.xml') - 46
  // The entry's CRC-32 lies 16 bytes in. If the name isn't found, the position is -1 - 46 = -47
  // and the answer is false, without a read outside the buffer.
  return entry > 0 && archive.readUInt32LE(entry + 16) === FIRST_TARGETS
}

export const createSampleExcel = (path: string): void => {
  const creator = `${APP_BRANDING.productName} Sample Seeder`
  // The headers are the keys of columns and the widths its values, so both come in the same order.
  const sheets = TARGET_SHEETS.map(({ name, columns, rows }) => ({
    name,
    columnWidths: Object.values(columns),
    rows: [Object.keys(columns), ...rows],
  }))
  const workbook = describeWorkbook(sheets, { creator, created: '2025-10-01T00:00:00Z' })
  replaceFileSync(path, zipFiles(workbook))
}

export const createSampleCsv = (path: string): void => replaceFileSync(path, REGIONS)
