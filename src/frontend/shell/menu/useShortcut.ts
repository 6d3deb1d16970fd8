import { useEffectEvent, useLayoutEffect } from 'react'
import { isModalOpen } from '@/frontend/ui/overlay/layers'
import { isMac } from '@/frontend/ui/shortcut'
import { matchShortcut } from './matchShortcut'

/** A key such as "CmdOrCtrl+S" runs a command of the view in sight, wherever the focus is. */
export const useShortcut = (shortcut: string, run: (press: KeyboardEvent) => void): void => {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!matchShortcut(event, shortcut, isMac)) return
    event.preventDefault()
    if (!event.repeat && !isModalOpen()) run(event)
  })
  // As soon as the view is in sight, since the next press may come at once.
  useLayoutEffect(() => {
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [])
}
