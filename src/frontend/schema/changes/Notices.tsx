import { TriangleAlert } from 'lucide-react'
import { bringIntoView } from '@/frontend/ui/bringIntoView'
import { cx } from '@/frontend/ui/cx'

const looks = { error: 'text-rose-fg', warning: 'text-amber-fg' }

interface NoticesProps {
  id?: string
  kind: keyof typeof looks
  texts: readonly string[]
}

/** What keeps a change from being made, or speaks against it. */
export const Notices = ({ id, kind, texts }: NoticesProps) =>
  texts.length > 0 && (
    <div id={id} role={kind === 'error' ? 'alert' : 'status'} className={cx('grid gap-1', looks[kind])}>
      {texts.map((text) => (
        <p key={text} className="flex gap-1.5 text-sm [overflow-wrap:anywhere]">
          <TriangleAlert className="mt-px" />
          {text}
        </p>
      ))}
    </div>
  )

/** Why the database refused. In a low window it would push itself and the buttons under it out of sight. */
export const Refusal = ({ text }: { text: string }) => (
  <div ref={bringIntoView} className="scroll-mb-16">
    <Notices kind="error" texts={[text]} />
  </div>
)
