/*
 * Finds the icon for a file name by its last extension, in a map built once from the word lists
 * below.
 */
import {
  Braces,
  Database,
  File,
  FileArchive,
  FileImage,
  FileSpreadsheet,
  FileText,
  Presentation,
} from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'

const kinds: [Icon, string][] = [
  [Database, 'sqlite sqlite3 db db3 accdb mdb duckdb parquet'],
  [FileSpreadsheet, 'csv tsv xlsx xlsm xls ods'],
  [Braces, 'json sql xml html'],
  [FileImage, 'png jpg jpeg svg gif webp'],
  [FileArchive, 'zip gz tar 7z'],
  [FileText, 'txt md pdf docx log'],
  [Presentation, 'pptx ppt'],
]

const icons = new Map(
  kinds.flatMap(([icon, extensions]) => extensions.split(' ').map((name) => [name, icon])),
)

/**
 * `backup.tar.GZ` is looked up as `gz`. What the map doesn't hold gets the plain `File` icon.
 */
export const fileIcon = (name: string): Icon =>
  icons.get(name.slice(name.lastIndexOf('.') + 1).toLowerCase()) ?? File
