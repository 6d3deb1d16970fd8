import { create } from 'zustand'
import { addToast, type Toast } from './toastList'

export const useToasts = create<readonly Toast[]>(() => [])

let lastId = 0

const show =
  (tone: Toast['tone']) =>
  (text: string, more: Pick<Toast, 'detail' | 'action' | 'duration'> = {}) => {
    lastId += 1
    const added: Toast = { id: lastId, tone, text, ...more }
    useToasts.setState((toasts) => addToast(toasts, added), true)
    return added.id
  }

/** Short messages at the edge of the window. Each call returns the message's id, for `toast.close`. */
export const toast = {
  success: show('success'),
  error: show('error'),
  info: show('info'),
  close: (id: number) => useToasts.setState((toasts) => toasts.filter((other) => other.id !== id), true),
}
