/*
 * Carries content between the page and the system clipboard: a write is one item in up to three
 * forms, a read gives plain text only.
 */
import type { ClipboardContent } from '@/bridge/shell'

/**
 * `atob` gives one character for each byte, so the character codes are the bytes.
 */
const toBlob = (base64: string, type: string) =>
  new Blob([Uint8Array.from(atob(base64), (character) => character.charCodeAt(0))], { type })

/**
 * Leaves out only undefined forms, so an empty text is still written. A refusal rejects the
 * promise, unlike in `readClipboardText`.
 */
export const writeClipboard = async ({ text, html, png }: ClipboardContent): Promise<void> => {
  const forms: Record<string, Blob> = {}
  if (text !== undefined) forms['text/plain'] = new Blob([text], { type: 'text/plain' })
  if (html !== undefined) forms['text/html'] = new Blob([html], { type: 'text/html' })
  if (png !== undefined) forms['image/png'] = toBlob(png, 'image/png')
  await navigator.clipboard.write([new ClipboardItem(forms)])
}

/** Undefined when the page may not read the clipboard. */
export const readClipboardText = (): Promise<string | undefined> =>
  navigator.clipboard.readText().catch(() => undefined)
