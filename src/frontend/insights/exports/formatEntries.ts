/*
 * Gives the export menus a label and an icon for each format. The record type requires an entry
 * for every format, so a new one doesn't compile until it is named here.
 */
import { ClipboardCopy, FileImage, FileText, Globe, Image, PenTool, Presentation } from 'lucide-react'
import type { MenuAction } from '@/frontend/ui/overlay/menuEntry'
import type { InsightExportFormat } from '@/shared/exports/insightExport'

/** How the export menus name the formats. */
export const FORMAT_ENTRIES: Record<InsightExportFormat, Pick<MenuAction, 'label' | 'icon'>> = {
  pptx: { label: 'PowerPoint Slide (.pptx)', icon: Presentation },
  pdf: { label: 'PDF Report (.pdf)', icon: FileText },
  png: { label: 'PNG Image (.png)', icon: Image },
  jpg: { label: 'JPEG Image (.jpg)', icon: FileImage },
  svg: { label: 'SVG Vector (.svg)', icon: PenTool },
  clipboard: { label: 'Copy Image to Clipboard', icon: ClipboardCopy },
}

/**
 * Kept apart from the record above, whose keys are the formats of an image request, and HTML isn't
 * one.
 */
export const BRIEFCASE_ENTRY = { label: 'Interactive HTML Briefcase (.html)', icon: Globe }
