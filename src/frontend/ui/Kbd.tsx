import { shortcutText } from './shortcut'

/** A shortcut such as "CmdOrCtrl+K" in the platform's own writing, in the colour of the text around it. */
export const Kbd = ({ keys }: { keys: string }) => (
  <kbd className="inline-flex h-4.5 shrink-0 items-center rounded-sm border border-current/25 px-1 font-medium font-sans text-xs tabular-nums">
    {shortcutText(keys)}
  </kbd>
)
