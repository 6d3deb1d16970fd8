/*
 * Assembles a payload, styles and two scripts into a single HTML string. A fresh nonce ties the
 * page's policy to its scripts, and each inserted text is escaped in the way its place in the page
 * requires, except the styles, which go in as they are.
 */
import { randomBytes } from 'node:crypto'
import { escapeHtml } from '@/shared/escapeHtml'
import type { BriefcasePayload } from '@/shared/exports/briefcasePayload'
import type { BriefcaseRuntime } from './briefcaseRuntime'

const resolveNonce = (): string => randomBytes(16).toString('base64')

/** JSON that can hold no closing tag, comment or entity, and reads back the same. */
const safeJsonForHtmlScript = (value: unknown): string =>
  JSON.stringify(value).replace(
    /[<>&\u2028\u2029]/g,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )

/**
 * An HTML parser ends a script at this sequence even within a string literal, where the added
 * backslash changes nothing.
 */
const neutralizeInlineScriptClosingTags = (script: string): string =>
  script.replace(/<\/script/gi, '<\\/script')

/** One page that needs nothing outside itself, and may run nothing but its own two scripts. */
export const buildHtmlBriefcaseDocument = (payload: BriefcasePayload, runtime: BriefcaseRuntime): string => {
  const nonce = resolveNonce()
  const policy = [
    "default-src 'none'",
    `script-src 'nonce-${nonce}'`,
    "style-src 'unsafe-inline'",
    'img-src data:',
    "connect-src 'none'",
    'font-src data:',
  ].join('; ')
  const script = (text: string) =>
    `  <script nonce="${nonce}">${neutralizeInlineScriptClosingTags(text)}</script>`
  // Inline scripts run as soon as they are parsed, so the root element and the data stand before
  // them. The data block needs no nonce because JSON isn't executed.
  return [
    '<!doctype html>',
    '<html lang="en">',
    '<head>',
    '  <meta charset="utf-8" />',
    '  <meta name="viewport" content="width=device-width, initial-scale=1" />',
    `  <meta http-equiv="Content-Security-Policy" content="${policy};" />`,
    `  <title>${escapeHtml(payload.title)}</title>`,
    `  <style>${runtime.styles}</style>`,
    '</head>',
    '<body>',
    '  <div id="briefcase-root"></div>',
    `  <script id="briefcase-data" type="application/json">${safeJsonForHtmlScript(payload)}</script>`,
    script(runtime.chartLibrary),
    script(runtime.script),
    '</body>',
    '</html>',
  ].join('\n')
}
