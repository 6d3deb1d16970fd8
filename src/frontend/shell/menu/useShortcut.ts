import { useEffect, useEffectEvent } from 'react'
import { isModalOpen } from '@/frontend/ui/overlay/layers'
import { isMac } from '@/frontend/ui/shortcut'
import { matchShortcut } from './matchShortcut'

/** A key such as "CmdOrCtrl+S" runs a command of the view in sight, wherever the focus is. */
export const useShortcut = (shortcut: string, run: () => void): void => {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!matchShortcut(event, shortcut, isMac)) return
    event.preventDefault()
    if (!event.repeat && !isModalOpen()) run()
  })
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [])
}
