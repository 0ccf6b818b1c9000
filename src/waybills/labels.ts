import { refreshKeys } from '@/core/api'
import { closeWindowQuietly, fetchFile, showBlobInWindow } from '@/core/files'
import { localToday } from '@/core/time'
import { openPdfPlaceholderWindow } from '@/ui_kit/openPdfPlaceholderWindow'

interface LabelJob {
  /** Title of the tab while the labels are on their way. */
  title: string
  address: string
  init?: RequestInit
  /** Of the file, when the browser lets no tab open. */
  name: string
}

/**
 * Shows a carrier's labels in a tab of their own; fails after closing it. Call it within the click: a tab that opens
 * later is blocked.
 */
export async function showLabels({ title, address, init, name }: LabelJob) {
  const tab = openPdfPlaceholderWindow(title)
  try {
    const { blob } = await fetchFile(address, init)
    showBlobInWindow(tab, blob, name)
  } catch (problem) {
    closeWindowQuietly(tab)
    throw problem
  }
  void refreshKeys('/api/orders') // they are marked as printed
}

export const showNpLabels = (numbers: readonly string[]) =>
  showLabels({
    title: `НП · ${numbers.length} ТТН`,
    address: `/api/np/print-pdf?ttns=${numbers.map(encodeURIComponent).join(',')}`,
    name: `np-ttn-${localToday()}.pdf`,
  })
