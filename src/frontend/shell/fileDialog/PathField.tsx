import { CornerDownLeft } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { IconButton } from '@/frontend/ui/IconButton'
import { TextField } from '@/frontend/ui/TextField'

interface PathFieldProps {
  /** What stands in it at first: the whole path, or the first letters that were typed. */
  start: { text: string; selected: boolean }
  /** Returns what is wrong with the path; null when it led somewhere. */
  onGo: (typed: string) => Promise<string | null>
  /** `escaped`: by the key, so the focus has to go elsewhere. */
  onClose: (escaped: boolean) => void
}

/** Takes the place of the path bar while a path is typed or pasted. */
export const PathField = ({ start, onGo, onClose }: PathFieldProps) => {
  const field = useRef<HTMLInputElement>(null)
  const [typed, setTyped] = useState(start.text)
  const [problem, setProblem] = useState<string | null>(null)
  useEffect(() => {
    field.current?.focus()
    field.current?.setSelectionRange(start.selected ? 0 : start.text.length, start.text.length)
  }, [start])

  const go = async () => {
    if (typed.trim()) setProblem(await onGo(typed))
  }
  return (
    <div className="relative min-w-0 flex-1">
      <TextField
        ref={field}
        aria-label="Path"
        aria-invalid={problem !== null}
        aria-describedby={problem ? 'path-problem' : undefined}
        value={typed}
        onChange={(text) => {
          setTyped(text)
          setProblem(null)
        }}
        onBlur={({ target }) => {
          // It is still the active element when the whole window lost the focus, to copy a path elsewhere.
          if (document.activeElement !== target) onClose(false)
        }}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' && event.key !== 'Escape') return
          // Neither key is for the dialog.
          event.preventDefault()
          if (event.key === 'Enter') go()
          else onClose(true)
        }}
        action={
          <IconButton
            icon={CornerDownLeft}
            label="Go"
            size="small"
            tabIndex={-1}
            // The press leaves the focus in the field.
            onMouseDown={(event) => event.preventDefault()}
            onClick={go}
          />
        }
      />
      {problem && (
        <p
          id="path-problem"
          role="alert"
          className="absolute inset-x-0 top-full z-2 mt-1 wrap-anywhere rounded-md border border-rose-fg/25 bg-rose px-2.5 py-1.5 text-sm shadow-float"
        >
          {problem}
        </p>
      )}
    </div>
  )
}
