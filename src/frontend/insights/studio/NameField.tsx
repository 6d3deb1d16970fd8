import { useLayoutEffect, useRef } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'

interface NameFieldProps {
  name: string
  label: string
  placeholder: string
}

/** The heading of the studio or a dashboard, which can be typed over. */
export const NameField = ({ name, label, placeholder }: NameFieldProps) => {
  const updateDraft = useInsightsStore((state) => state.updateDraft)
  const field = useRef<HTMLInputElement>(null)
  const typed = useRef(name)
  useLayoutEffect(() => {
    // A name that comes with the first rows, while the user is about to type his own, is typed over.
    if (name !== typed.current && field.current === document.activeElement) field.current?.select()
  }, [name])
  return (
    <input
      ref={field}
      aria-label={label}
      value={name}
      placeholder={placeholder}
      onChange={({ target }) => {
        typed.current = target.value
        updateDraft({ name: target.value })
      }}
      onKeyDown={({ key, nativeEvent, currentTarget }) => {
        if (key === 'Enter' && !nativeEvent.isComposing) currentTarget.blur()
      }}
      autoComplete="off"
      spellCheck={false}
      className="-ml-0.5 field-sizing-content h-7 min-w-12 max-w-96 shrink truncate rounded-md border border-transparent px-1 font-semibold text-lg tracking-tight outline-3 outline-transparent transition-[border-color,background-color,outline-color] placeholder:text-muted hover:border-hairline focus:border-accent focus:bg-surface focus:outline-accent/20"
    />
  )
}
