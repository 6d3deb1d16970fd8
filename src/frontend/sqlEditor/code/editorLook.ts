/*
 * Gives the code editor its look as two extensions: a theme for its parts, from the gutter to the
 * search matches and the list of suggestions, and a highlight style made of the shared SQL
 * colours. The theme's selectors aim at CodeMirror's own class names and at a few that are set by
 * this program, such as cm-failedLine and cm-suggestionIcon. Some are long because they must weigh
 * as much as the library's own rules; shortened, they would lose to them.
 */
import { HighlightStyle, syntaxHighlighting } from '@codemirror/language'
import { EditorView } from '@codemirror/view'
import { SQL_COLORS } from '@/frontend/common/sql/sqlColors'

/**
 * Mixes the accent with transparency, so accent(5) is a faint tint and accent(24) a clear one. The
 * browser resolves the variable, which is why the text made here can stay the same in every theme.
 */
const accent = (percent: number) => `color-mix(in srgb, var(--primary-accent) ${percent}%, transparent)`

/**
 * The active line must stay see-through, as the selection is drawn in a layer beneath the text.
 * The cursor is 2px wide and moved left by 1px, which centres it on its position. In the list, ten
 * rows of 24px fit in full below the limit of 258px, and the rest scrolls. A list above the cursor
 * is pushed to the bottom of its box, so that it stays next to the line. The endings of
 * cm-suggestionIcon are the SuggestionKind values of completeSql; Keyword has no rule and keeps
 * the muted colour.
 */
const theme = EditorView.theme({
  '&': { fontSize: '13px' },
  // `&` alone also matches the box of suggestions at the end of the page, which must add no height to it.
  '&.cm-editor': { height: '100%' },
  '&.cm-focused': { outline: 'none' },
  '.cm-scroller': { fontFamily: 'var(--font-mono)', lineHeight: '20px' },
  '.cm-content': { padding: '12px 0', caretColor: 'var(--primary-accent)' },
  '.cm-line': { padding: '0 16px 0 12px' },
  '.cm-cursor, .cm-dropCursor': { borderLeft: '2px solid var(--primary-accent)', marginLeft: '-1px' },
  '.cm-gutters': { border: 'none', backgroundColor: 'var(--workspace-bg)', color: 'var(--text-muted)' },
  '.cm-lineNumbers .cm-gutterElement': { minWidth: '40px', padding: '0 4px 0 12px' },
  '.cm-activeLine': { backgroundColor: accent(5) },
  '.cm-failedLine': {
    backgroundColor: 'var(--status-rose-bg)',
    boxShadow: 'inset 2px 0 var(--status-rose-fg)',
  },
  '.cm-activeLineGutter': { backgroundColor: accent(5), color: 'var(--text-secondary)' },
  '.cm-selectionBackground': { backgroundColor: accent(16) },
  '&.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground': { backgroundColor: accent(24) },
  '.cm-selectionMatch': { borderRadius: '2px', backgroundColor: accent(12) },
  '&.cm-focused .cm-matchingBracket': { borderRadius: '2px', backgroundColor: accent(20) },
  '&.cm-focused .cm-nonmatchingBracket': { backgroundColor: 'var(--status-rose-bg)' },
  '.cm-function': { color: 'var(--code-function)' },
  '.cm-function *': { color: 'inherit', fontWeight: 'inherit' },
  '.cm-suggestionPreview': { color: 'var(--text-muted)' },
  '.cm-panels': { border: 'none', backgroundColor: 'transparent', color: 'inherit' },
  '.cm-searchMatch': {
    borderRadius: '2px',
    backgroundColor: 'var(--warm-accent-soft)',
    outline: '1px solid var(--warm-accent)',
  },
  '.cm-searchMatch-selected': { backgroundColor: 'color-mix(in srgb, var(--warm-accent) 45%, transparent)' },

  // The code editor gives the list a height that may be too large: the visible box lies within.
  '.cm-tooltip': { border: 'none', backgroundColor: 'transparent', color: 'var(--text-primary)' },
  '.cm-tooltip.cm-tooltip-autocomplete > *': {
    border: '1px solid var(--border-hairline)',
    borderRadius: '8px',
    backgroundColor: 'var(--workspace-bg)',
  },
  '.cm-tooltip-above': { display: 'flex', flexDirection: 'column', justifyContent: 'flex-end' },
  '.cm-tooltip.cm-tooltip-autocomplete > ul': {
    minWidth: '320px',
    maxWidth: 'min(620px, 90vw)',
    height: 'auto',
    maxHeight: 'min(258px, 100%)',
    padding: '4px',
    fontFamily: 'var(--font-mono)',
    fontSize: '12px',
    scrollPadding: '4px',
  },
  '.cm-tooltip.cm-tooltip-autocomplete > ul > li': {
    display: 'flex',
    alignItems: 'center',
    gap: '8px',
    height: '24px',
    padding: '0 8px',
    borderRadius: '4px',
    lineHeight: '24px',
    cursor: 'default',
  },
  '.cm-tooltip.cm-tooltip-autocomplete > ul > li[aria-selected]': {
    backgroundColor: accent(13),
    color: 'var(--text-primary)',
  },
  '.cm-completionLabel': { flex: 'none', maxWidth: '60%', overflow: 'hidden', textOverflow: 'ellipsis' },
  'li[aria-selected] > .cm-completionDetail': { color: 'var(--text-secondary)' },
  '.cm-completionDetail': {
    flex: '1',
    overflow: 'hidden',
    marginLeft: '16px',
    color: 'var(--text-muted)',
    fontFamily: 'var(--font-sans)',
    fontSize: '11px',
    fontStyle: 'normal',
    textAlign: 'right',
    textOverflow: 'ellipsis',
  },
  '.cm-suggestionIcon': { display: 'flex', color: 'var(--text-muted)' },
  '.cm-suggestionIcon-Class, .cm-suggestionIcon-Interface, .cm-suggestionIcon-Module': {
    color: 'var(--code-keyword)',
  },
  '.cm-suggestionIcon-Field, .cm-suggestionIcon-Variable, .cm-suggestionIcon-Struct': {
    color: 'var(--code-string)',
  },
  '.cm-suggestionIcon-Function': { color: 'var(--code-function)' },
  '.cm-tooltip.cm-completionInfo': {
    maxWidth: '320px',
    margin: '0 4px',
    padding: '6px 10px',
    font: '12px/18px var(--font-sans)',
    whiteSpace: 'normal',
  },
  '.cm-completionInfo p': { color: 'var(--text-secondary)', overflowWrap: 'anywhere' },
  '.cm-completionInfo code': { color: 'var(--text-primary)', font: '11px/18px var(--font-mono)' },
})

/** All colours are the theme's variables: a change of theme draws nothing anew. */
export const editorLook = [theme, syntaxHighlighting(HighlightStyle.define(SQL_COLORS))]
