import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'

/** The command key with these keys, as a sentence names them: "Shift+P" is "⌘⇧P" or "Ctrl+Shift+P". */
export const shortcutHint = ({ platform }: Pick<WorkbenchState, 'platform'>, keys: string): string =>
  platform === 'darwin' ? `⌘${keys.replace('Shift+', '⇧')}` : `Ctrl+${keys}`
