import { readFile } from 'node:fs/promises'
import type MDBReader from 'mdb-reader'
import { extractErrorMessage } from '@/shared/errorMessage'

const loadReader = async () => {
  try {
    return (await import('mdb-reader')).default
  } catch (error) {
    throw new Error(`The class MDBReader failed to load. ${extractErrorMessage(error)}`)
  }
}

export const openAccessFile = async (path: string): Promise<MDBReader> => {
  const Reader = await loadReader()
  const reader = new Reader(await readFile(path))
  // The reader gets past the password of the older format, which doesn't encrypt the data.
  if (reader.getPassword() !== null) throw new Error('The database has a password.')
  return reader
}

/** Neither those that the program keeps for itself nor those that lie in another file. */
export const listNormalTables = (reader: MDBReader): string[] =>
  reader.getTableNames({ normalTables: true, systemTables: false, linkedTables: false })
