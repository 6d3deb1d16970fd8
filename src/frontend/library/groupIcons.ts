/*
 * Ties the icon keys that a group can carry to the components that draw them, and lists with
 * labels those that the picker offers. The lookup takes any value, so a group with a missing or
 * unknown key still gets an icon.
 */
import {
  Briefcase,
  Cog,
  Database,
  FileText,
  Folder,
  Landmark,
  Layers,
  Megaphone,
  Shield,
  Sparkles,
  Star,
  TrendingUp,
  Users,
} from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'
import { isLibraryGroupIconKey, type LibraryGroupIconKey } from '@/shared/library/libraryGroup'

/**
 * Typed as a record over the key type, so a key added there without an icon here fails the type
 * check.
 */
const LIBRARY_GROUP_ICON_MAP: Readonly<Record<LibraryGroupIconKey, Icon>> = {
  folder: Folder,
  briefcase: Briefcase,
  'trending-up': TrendingUp,
  megaphone: Megaphone,
  cog: Cog,
  users: Users,
  shield: Shield,
  landmark: Landmark,
  database: Database,
  layers: Layers,
  'file-text': FileText,
  star: Star,
  sparkles: Sparkles,
}

/** The folder is missing on purpose: it stands for a group that was given no icon. */
export const LIBRARY_GROUP_PICKER_ICONS: readonly { key: LibraryGroupIconKey; label: string }[] = [
  { key: 'briefcase', label: 'Executive' },
  { key: 'trending-up', label: 'Growth & Sales' },
  { key: 'megaphone', label: 'Marketing' },
  { key: 'cog', label: 'Operations' },
  { key: 'users', label: 'People & Teams' },
  { key: 'shield', label: 'Security & Admin' },
  { key: 'landmark', label: 'Finance' },
  { key: 'database', label: 'Data & Schema' },
  { key: 'layers', label: 'Layers' },
  { key: 'file-text', label: 'Reports' },
  { key: 'star', label: 'Featured' },
  { key: 'sparkles', label: 'Smart' },
]

/**
 * The key is checked first because an unknown one would look up undefined, which React can't
 * render as a component.
 */
export const getLibraryGroupIcon = (key: unknown): Icon =>
  LIBRARY_GROUP_ICON_MAP[isLibraryGroupIconKey(key) ? key : 'folder']
