/*
 * Offers fields in a popover, for use where dragging is not wanted. Each field becomes a FieldList
 * row with a button for the whole field and, if it has parseable dates, a second line of buttons
 * for the date parts. A click closes the popover and hands the caller the same PickedField shape
 * that a drag carries.
 */
import { Button } from '@/frontend/ui/Button'
import { IconTile } from '@/frontend/ui/IconTile'
import { Popover } from '@/frontend/ui/overlay/Popover'
import type { Trigger } from '@/frontend/ui/overlay/trigger'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { DATE_BUCKET_LABELS, DATE_HIERARCHY_PARTS, hasParseableDates, nameWithBucket } from './dateParts'
import { FieldList, type FieldListRow } from './FieldList'
import type { PickedField } from './fieldDrag'
import { getFieldLook } from './fieldLooks'

/**
 * These heights have to agree with what draw renders, because FieldList positions rows absolutely
 * from them; a wrong number makes rows overlap or leaves gaps. A plain field takes 28 px, a date
 * with parts 28 + 30 = 58.
 */
const ROW_PX = 28
const PARTS_PX = 30

interface FieldPickerProps {
  trigger: Trigger
  title: string
  fields: ClassifiedField[]
  onPick: (picked: PickedField) => void
}

/** A field, or a part of a date, for those who don't drag it. */
export const FieldPicker = ({ trigger, title, fields, onPick }: FieldPickerProps) => (
  <Popover trigger={trigger} label={title} className="flex w-76 flex-col p-1">
    {(close) => {
      // Closes first, because the caller may open something of its own: FilterBar's handler brings
      // up the new filter's editor.
      const pick = (picked: PickedField) => {
        close()
        onPick(picked)
      }
      const toRow = (field: ClassifiedField): FieldListRow => ({
        key: field.name,
        height: ROW_PX + (hasParseableDates(field) ? PARTS_PX : 0),
        // Called by FieldList only for the rows it shows, so a long field list costs little until
        // it is scrolled.
        draw: () => (
          <>
            <button
              type="button"
              data-roving={0}
              onClick={() => pick({ field: field.name })}
              className="flex h-7 w-full items-center gap-2 rounded-md pr-2 pl-1 text-left outline-none hover:bg-hover focus-visible:bg-pick"
            >
              <IconTile size="small" {...getFieldLook(field)} />
              <TruncateMiddle className="flex-1">{field.name}</TruncateMiddle>
              <span className="font-medium text-2xs text-muted uppercase tracking-[0.04em]">
                {field.kind}
              </span>
            </button>
            {hasParseableDates(field) && (
              <div className="flex gap-0.5 pt-0.5 pb-1 pl-8">
                {DATE_HIERARCHY_PARTS.map((dateBucket) => (
                  <Button
                    key={dateBucket}
                    variant="soft"
                    size="small"
                    data-roving={1}
                    aria-label={nameWithBucket(field.name, dateBucket)}
                    onClick={() => pick({ field: field.name, dateBucket })}
                  >
                    {DATE_BUCKET_LABELS[dateBucket]}
                  </Button>
                ))}
              </div>
            )}
          </>
        ),
      })
      return (
        <>
          <h3 className="px-2 pt-1.5 pb-1 font-semibold text-muted text-xs">{title}</h3>
          <FieldList rows={fields.map(toRow)} takesFocus className="max-h-96" />
        </>
      )
    }}
  </Popover>
)
