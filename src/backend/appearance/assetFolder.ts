import { randomUUID } from 'node:crypto'
import { readdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { isFile } from '@/backend/stores/isFile'
import { replaceFileSync } from '@/backend/stores/replaceFileSync'
import { getStorageDir } from '@/backend/stores/storageDir'
import { makeFolder } from '@/desktop/system/durableFolder'

const STRICT_UUID_RE = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i

/** A UUID in lower case; null for anything else, so that no id can steer a path. */
export const toAssetId = (value: unknown): string | null =>
  typeof value === 'string' && STRICT_UUID_RE.test(value) ? value.toLowerCase() : null

export const toDataUrl = (mimeType: string, bytes: Buffer): string =>
  `data:${mimeType};base64,${bytes.toString('base64')}`

/** A folder of the data directory whose files are named by their ids, and never change once written. */
export class AssetFolder<Extension extends string> {
  constructor(
    private readonly name: string,
    private readonly extensions: readonly Extension[],
  ) {}

  find(rawId: string): { path: string; ext: Extension } | null {
    const id = toAssetId(rawId)
    if (!id) return null
    const folder = this.getPath()
    const candidates = this.extensions.map((ext) => ({ path: join(folder, `${id}.${ext}`), ext }))
    return candidates.find(({ path }) => isFile(path)) ?? null
  }

  read(id: string): { bytes: Buffer; ext: Extension } | null {
    const file = this.find(id)
    try {
      return file && { bytes: readFileSync(file.path), ext: file.ext }
    } catch {
      return null
    }
  }

  listIds(): string[] {
    return readdirSync(this.getPath()).flatMap((name) => toAssetId(name.replace(/\.\w+$/, '')) ?? [])
  }

  /** Returns the new file's id. A crash leaves no half file under it. */
  add(ext: Extension, bytes: Buffer, id: string = randomUUID()): string {
    replaceFileSync(join(this.getPath(), `${id}.${ext}`), bytes)
    return id
  }

  /** False when there was no such file, or it would not go. */
  remove(id: string): boolean {
    const file = this.find(id)
    try {
      if (file) rmSync(file.path)
      return file !== null
    } catch {
      return false
    }
  }

  private getPath(): string {
    const folder = join(getStorageDir(), this.name)
    makeFolder(folder)
    return folder
  }
}
