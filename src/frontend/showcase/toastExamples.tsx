import { useEffect, useId } from 'react'
import { create } from 'zustand'
import { Button } from '@/frontend/ui/Button'
import { Confirmations } from '@/frontend/ui/overlay/Confirmations'
import { Toasts } from '@/frontend/ui/overlay/Toasts'
import { toast } from '@/frontend/ui/overlay/toast'
import type { KitExample } from './KitPage'

/** The column that the pointer was in last: messages and questions appear in its theme. */
const useColumn = create<{ active: string }>(() => ({ active: '' }))

const ToastExamples = () => {
  const column = useId()
  const active = useColumn((state) => state.active)
  useEffect(() => {
    const theme = document.getElementById(column)?.closest('[data-theme]')
    const activate = () => useColumn.setState({ active: column })
    if (!useColumn.getState().active) activate()
    theme?.addEventListener('pointerenter', activate)
    return () => theme?.removeEventListener('pointerenter', activate)
  }, [column])
  return (
    <div id={column} className="flex gap-2">
      <Button onClick={() => toast.success('Saved Monthly_Revenue to the library')}>Success</Button>
      <Button
        onClick={() =>
          toast.info('Orders moved to the archive', {
            action: { label: 'Undo', run: () => toast.info('Moved back') },
          })
        }
      >
        With action
      </Button>
      <Button
        onClick={() =>
          toast.error('The query failed', {
            detail:
              'column "revenu" does not exist\nLINE 4: SUM(i.revenu) AS Revenue\nHINT: Perhaps you meant to reference the column "i.revenue".',
          })
        }
      >
        Error
      </Button>
      {active === column && (
        <>
          <Confirmations />
          <Toasts />
        </>
      )}
    </div>
  )
}

export const toastExamples: KitExample[] = [{ title: 'Toasts', show: ToastExamples }]
