/** The document's own copy command, for a window that may not write the clipboard. */
const copyWithCommand = (text: string): boolean => {
  const area = document.createElement('textarea')
  const focused = document.activeElement
  area.value = text
  area.ariaHidden = 'true'
  area.style.cssText = 'position: fixed; top: 0; left: -9999px'
  // While a dialog is open, nothing outside it can take the focus.
  const host = focused?.closest('dialog') ?? document.body
  host.append(area)
  area.select()
  try {
    return document.execCommand('copy')
  } catch {
    return false
  } finally {
    area.remove()
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  }
}

/** Returns whether the text reached the clipboard. Report success only after that. */
export const copyText = async (text: string): Promise<boolean> => {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return copyWithCommand(text)
  }
}
