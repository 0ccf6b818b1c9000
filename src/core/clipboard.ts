/** The copy command works where the asynchronous clipboard is refused (old web views), so it goes first. */
function copyByCommand(text: string): boolean {
  const area = document.createElement('textarea')
  area.value = text
  area.readOnly = true
  // 16 px keeps phones from zooming into the field.
  area.style.cssText = 'position:fixed;top:0;left:0;opacity:0;font-size:16px'
  // Inside an open dialog the focus may not leave it: the field has to be there too.
  const host = document.activeElement?.closest('dialog, [role="dialog"]') ?? document.body
  const focused = document.activeElement
  host.append(area)
  try {
    area.select()
    area.setSelectionRange(0, text.length)
    return document.execCommand('copy')
  } catch {
    return false
  } finally {
    area.remove()
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  }
}

export async function copyText(text: string): Promise<boolean> {
  if (copyByCommand(text)) return true
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return false
  }
}

/** For a text that is still being fetched when the button is pressed: the permission lasts only for the press. */
export async function copyTextAsync(pending: Promise<string>): Promise<boolean> {
  try {
    const item = new ClipboardItem({ 'text/plain': pending.then((text) => new Blob([text], { type: 'text/plain' })) })
    await navigator.clipboard.write([item])
    return true
  } catch {
    return pending.then(copyText, () => false)
  }
}
