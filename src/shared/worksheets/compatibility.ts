/*
 * Reports which formulas Excel, Google Sheets or Apple Numbers would treat differently, and
 * renames the calls that have a substitute. For each formula the cached result is looked at first,
 * then the parsed text; every finding becomes an issue with the place of its cell, and the status
 * of each target is worked out from the finished list. The cached results have to be current,
 * since circular references are recognised by them alone. The report and the quick fix share one
 * rewrite, so the formula offered is the one that the fix would write.
 */
import { APP_BRANDING } from '@/shared/app/branding'
import { UNIVERSAL_FUNCTION_NAMES, XLFN_FUNCTIONS } from './calculation/functions/library'
import { eachCell } from './cellRows'
import { isErrorCode } from './cellScalar'
import { parseFormula } from './formula/parse'
import { replaceFunctionNameInFormula } from './formula/rewrite'
import { type CallNode, walkAst } from './formula/syntaxTree'
import { mapSheets, type OpenWorkbook } from './openWorkbook'
import { coordToA1 } from './references'
import { mapFormulas } from './structuralEdits'
import type { CellFormula } from './worksheetCell'

const ALL_TARGETS = ['excel', 'google_sheets', 'apple_numbers'] as const

type CompatibilityTarget = (typeof ALL_TARGETS)[number]

/**
 * What there is to say about a formula, without its place, which `CompatibilityIssue` adds.
 */
interface Finding {
  severity: 'info' | 'warning' | 'incompatible'
  targetsAffected: readonly CompatibilityTarget[]
  message: string
  suggestion?: string
  /** In capitals and without "_xlfn.". */
  functionName?: string
  /**
   * The whole formula after the fix, not just the renamed call.
   */
  quickFixFormula?: string
}

interface CompatibilityIssue extends Finding {
  sheetId: string
  sheetName: string
  cellA1: string
  formula: string
}

export interface WorkbookCompatibilityReport {
  totalFormulas: number
  /** Formulas with no issue, or only informational ones. */
  fullyCompatibleCount: number
  /**
   * The worst severity among the issues that affect the target; informational ones leave it as it
   * is.
   */
  targetStatus: Record<CompatibilityTarget, 'compatible' | 'warning' | 'incompatible'>
  /** Sheet by sheet, in reading order. */
  issues: CompatibilityIssue[]
}

const warning = (message: string, suggestion: string): Finding => ({
  severity: 'warning',
  targetsAffected: ALL_TARGETS,
  message,
  suggestion,
})

const CIRCULAR = warning(
  'Circular reference detected (#CIRC!) — fix before sharing.',
  'Break the circular reference loop so Excel/Sheets/Numbers evaluate cleanly.',
)
/**
 * `findingsOf` looks for this object and for `BROKEN_TEXT` by identity, so both have to stay
 * single shared objects.
 */
const BROKEN_RESULT = warning(
  'Broken cell or sheet reference (#REF!).',
  'Repair or remove the invalid cell reference.',
)
/**
 * For a #REF! in the text that the result does not show, as in `=IFERROR(#REF!,0)`.
 */
const BROKEN_TEXT = warning(
  'Formula contains a broken #REF! reference.',
  'Replace #REF! with a valid cell or range.',
)

/**
 * The pattern spares most formulas the rewrite. It also lets through an IFNA within quotes, which
 * the rewrite leaves alone.
 */
const quickFixed = (raw: string): string =>
  /ifna/i.test(raw) ? replaceFunctionNameInFormula(raw, 'IFNA', 'IFERROR') : raw

const findingOfCall = ({ name, rawName }: CallNode, raw: string): Finding | undefined => {
  // Settled before the sets are asked, so that IFNA gets this one finding, for Apple Numbers only.
  if (name === 'IFNA')
    return {
      severity: 'incompatible',
      targetsAffected: ['apple_numbers'],
      functionName: name,
      message: 'IFNA is not supported in Apple Numbers — cached value preserved.',
      suggestion: 'Replace IFNA with IFERROR for full Apple Numbers compatibility.',
      quickFixFormula: quickFixed(raw),
    }
  // The lookup uses `name`, while the message shows `rawName`, the spelling in the formula, such
  // as MaxIfs.
  if (!UNIVERSAL_FUNCTION_NAMES.has(name))
    return {
      severity: 'incompatible',
      targetsAffected: ALL_TARGETS,
      functionName: name,
      message: `Function "${rawName}" is outside ${APP_BRANDING.productName}'s ${UNIVERSAL_FUNCTION_NAMES.size} universal functions.`,
      suggestion: 'Replace with a universal function from the Common Formula Picker.',
    }
  if (!XLFN_FUNCTIONS.has(name)) return undefined
  return {
    severity: 'info',
    targetsAffected: ['apple_numbers'],
    functionName: name,
    message: `${name} uses OOXML _xlfn.${name} in Excel and is supported in modern Apple Numbers (cached result embedded).`,
  }
}

const findingsOf = ({ raw, cached }: CellFormula): Finding[] => {
  // A cached result holds one error code at most, so this gives one finding or none.
  const findings = isErrorCode(cached, '#CIRC!')
    ? [CIRCULAR]
    : isErrorCode(cached, '#REF!')
      ? [BROKEN_RESULT]
      : []
  const { ast, error } = parseFormula(raw)
  // Without a tree there are no calls to look at, but a finding from the cached result is kept.
  if (!ast)
    return [
      ...findings,
      warning(`Formula syntax error: ${error.message}`, 'Check parentheses, commas, and cell references.'),
    ]
  walkAst(ast, (node) => {
    if (node.kind === 'error' && node.code === '#REF!') {
      // One finding about #REF! is enough for a formula: the one from the result rules out the one
      // from the text, and a second #REF! adds nothing.
      if (!findings.includes(BROKEN_RESULT) && !findings.includes(BROKEN_TEXT)) findings.push(BROKEN_TEXT)
    } else if (node.kind === 'call' && !findings.some(({ functionName }) => functionName === node.name)) {
      // Reached only while no finding bears this name, so `=CONCAT(concat(1))` is reported once.
      const finding = findingOfCall(node, raw)
      if (finding) findings.push(finding)
    }
  })
  return findings
}

/** What Excel, Google Sheets and Apple Numbers would not evaluate as we do. It parses every formula. */
export const checkWorkbookCompatibility = (
  workbook: Pick<OpenWorkbook, 'sheets'>,
): WorkbookCompatibilityReport => {
  const report: WorkbookCompatibilityReport = {
    totalFormulas: 0,
    fullyCompatibleCount: 0,
    targetStatus: { excel: 'compatible', google_sheets: 'compatible', apple_numbers: 'compatible' },
    issues: [],
  }
  for (const { id: sheetId, name: sheetName, cells } of workbook.sheets)
    eachCell(cells, ({ formula }, row, col) => {
      if (!formula) return
      const findings = findingsOf(formula)
      report.totalFormulas++
      // `every` holds for an empty list too, so a formula without findings counts.
      if (findings.every(({ severity }) => severity === 'info')) report.fullyCompatibleCount++
      for (const finding of findings)
        report.issues.push({
          ...finding,
          sheetId,
          sheetName,
          cellA1: coordToA1(row, col),
          formula: formula.raw,
        })
    })
  // A status only gets worse: a warning may become incompatible, but nothing replaces
  // incompatible, so the order of the issues does not matter.
  for (const { severity, targetsAffected } of report.issues)
    for (const target of targetsAffected)
      if (severity !== 'info' && report.targetStatus[target] !== 'incompatible')
        report.targetStatus[target] = severity
  return report
}

/** The same workbook when there is nothing to fix; otherwise it needs a recalculation. */
export const applyCompatibilityQuickFixes = (workbook: OpenWorkbook): OpenWorkbook =>
  mapSheets(workbook, (sheet) => mapFormulas(sheet, quickFixed))
