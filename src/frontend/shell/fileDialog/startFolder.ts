import type { Place } from '@/bridge/shell'
import { isAbsolutePath, nameOf, parentOf } from './paths'

/** What a dialog is asked to begin with: a folder, when the proposal is a whole path, and a name. */
export const splitProposal = (proposed = ''): { folder: string | null; name: string } =>
  isAbsolutePath(proposed)
    ? { folder: parentOf(proposed), name: nameOf(proposed) }
    : // Names made from titles may hold a slash, as in "2025/26".
      { folder: null, name: proposed.replace(/[/\\]/g, '-') }

/** Where to begin when nothing was asked for and nothing is remembered. */
export const usualFolder = (places: readonly Place[]) =>
  (places.find(({ kind }) => kind === 'documents') ?? places.find(({ kind }) => kind === 'home') ?? places[0])
    ?.path ?? '/'
