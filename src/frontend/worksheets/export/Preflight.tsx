/*
 * Turns a compatibility report into a callout with a one-line verdict, an optional fix button and
 * a list of issues that can be unfolded. Issues of severity 'info' don't count as blocking: they
 * leave the callout a success and are named there as modern functions. The parent holds whether
 * the list is open, and the component only asks for a change through onShowDetails.
 */
import { Wand } from 'lucide-react'
import { showToast } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { applyAllCompatibilityQuickFixes } from '@/frontend/worksheets/actions/sheets'
import { useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { plural } from '@/shared/counts'
import type { WorkbookCompatibilityReport } from '@/shared/worksheets/compatibility'

/**
 * With 9 issues the first 6 are listed, in the report's order. The verdict still counts all that
 * block.
 */
const LISTED_ISSUES = 6

interface PreflightProps {
  report: WorkbookCompatibilityReport
  showsDetails: boolean
  onShowDetails: (showsDetails: boolean) => void
}

const verdictOf = (
  { totalFormulas, fullyCompatibleCount }: WorkbookCompatibilityReport,
  blockingCount: number,
) => {
  // Tested first, since a workbook without formulas would otherwise read "0 of 0 formulas
  // compatible".
  if (totalFormulas === 0) return 'Ready to export · No formula compatibility issues'
  return blockingCount === 0
    ? `${fullyCompatibleCount} of ${totalFormulas} formulas compatible with Excel, Apple Numbers & Google Sheets`
    : `${blockingCount} formula compatibility ${plural(blockingCount, 'notice')} found`
}

/** How the formulas will fare in other programs. It advises, and never stops an export. */
export const Preflight = ({ report, showsDetails, onShowDetails }: PreflightProps) => {
  const { id } = useWorksheet()
  const fix = () => {
    // Only a truthy result brings the toast. Otherwise the click ends without a message.
    if (applyAllCompatibilityQuickFixes(id))
      showToast('Replaced IFNA with IFERROR across workbook', 'success')
  }
  const { issues } = report
  // Whatever isn't 'info' blocks, so a severity added later would count as blocking too.
  const blockingCount = issues.filter(({ severity }) => severity !== 'info').length
  // Gathered only when nothing blocks, so each issue left here is an 'info' one. The Set names a
  // function once however many cells use it: issues for LET, XLOOKUP and LET give "LET, XLOOKUP".
  const modernNames = blockingCount === 0 ? [...new Set(issues.map(({ functionName }) => functionName))] : []
  return (
    <div className="flex flex-col gap-1.5">
      <Callout
        kind={blockingCount > 0 ? 'warning' : 'success'}
        action={
          issues.length > 0 && (
            <>
              {issues.some(({ quickFixFormula }) => quickFixFormula) && (
                <Button size="small" icon={Wand} onClick={fix}>
                  Replace IFNA → IFERROR
                </Button>
              )}
              <Button
                variant="quiet"
                size="small"
                aria-expanded={showsDetails}
                onClick={() => onShowDetails(!showsDetails)}
              >
                {showsDetails ? 'Hide details' : 'Details'}
              </Button>
            </>
          )
        }
      >
        <p className="font-medium">{verdictOf(report, blockingCount)}</p>
        {modernNames.length > 0 && (
          <p className="text-secondary text-sm">
            Includes modern Excel/Sheets/Numbers functions ({modernNames.join(', ')}) — cached values embedded
            for older builds.
          </p>
        )}
      </Callout>
      {showsDetails && issues.length > 0 && (
        <ul className="flex select-text flex-col gap-1 rounded-lg border border-line px-3 py-2 text-secondary text-sm">
          {issues.slice(0, LISTED_ISSUES).map(({ sheetId, sheetName, cellA1, message, suggestion }) => (
            <li
              key={`${sheetId}!${cellA1} ${message}`}
              title={suggestion}
              className="[overflow-wrap:anywhere]"
            >
              <strong className="font-mono font-semibold text-strong">{`${sheetName}!${cellA1}`}</strong> —{' '}
              {message}
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}
