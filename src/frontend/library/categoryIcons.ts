/*
 * Gives each library category its icon.
 */
import {
  Bookmark,
  ChartColumn,
  Code,
  Eye,
  FileSpreadsheet,
  SquareFunction,
  Star,
  Table2,
  Zap,
} from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'
import { tinted } from '@/frontend/ui/tinted'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'

/**
 * Made once at module level, so React sees the same component on every render.
 */
export const FilledStar = tinted(Star, 'fill-current text-warm')

/**
 * The `Record` type makes the compiler ask for an icon when a category is added.
 */
export const LIBRARY_CATEGORY_ICONS: Record<LibraryViewCategory, Icon> = {
  favorites: FilledStar,
  insights: ChartColumn,
  worksheets: FileSpreadsheet,
  savedQueries: Bookmark,
  tables: Table2,
  views: Eye,
  procedures: Code,
  functions: SquareFunction,
  triggers: Zap,
}
