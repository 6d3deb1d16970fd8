import { useState } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** Opens the ZozorUD sample, and tells while that takes. */
export const useSample = () => {
  const [isOpening, setIsOpening] = useState(false)
  const open = async () => {
    setIsOpening(true)
    try {
      await useWorkbenchStore.getState().openSampleZozorUd()
    } finally {
      setIsOpening(false)
    }
  }
  return { isOpening, open }
}
