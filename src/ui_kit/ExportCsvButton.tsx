/*
 * Fetches a CSV from a URL and saves it, behind a button that is left out for whoever lacks the
 * `bulk_export` right. A press hands `downloadCsvExport` to `write`, whose `isBusy` disables the
 * button and changes its text meanwhile. The download catches its own failures and tells them in
 * an alert, so `write` sees a promise that resolves even when nothing was saved.
 */
import { Download } from 'lucide-react'
import { authHeaders } from '@/core/api/face'
import { ApiError, detailText, errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { fetchFile, saveBlob } from '@/core/files'
import { canDo } from '@/core/rights'
import { localToday } from '@/core/time'
import { useIsMobile } from '@/core/useIsMobile'

/** Never fails: what went wrong is shown here. */
export async function downloadCsvExport(url: string): Promise<void> {
  try {
    const file = await fetchFile(url, { headers: authHeaders() }, `export_${localToday()}.csv`)
    saveBlob(file.blob, file.name)
  } catch (problem) {
    // Without a status, or with 0, there is no HTTP answer to quote, so only the failure's own
    // text is told.
    if (!(problem instanceof ApiError) || !problem.status) return alert(`Помилка: ${errorText(problem)}`)
    // A refused right has been told by the request layer already.
    if (problem.status === 403) return
    const detail = detailText(problem.body)
    alert(`Помилка експорту: ${problem.status}${detail ? `\n${detail}` : ''}`)
  }
}

interface Props {
  url: string
  label?: string
  size?: 'sm' | 'md'
  title?: string
}

export function ExportCsvButton({
  url,
  label = 'Експорт CSV',
  size = 'sm',
  title = 'Експортувати у CSV (Excel сумісно)',
}: Props) {
  const { isBusy, write } = useWrite()
  const isMobile = useIsMobile()
  // Stands below the hooks, because React needs them called in the same order in each render.
  if (!canDo('bulk_export')) return null

  const handleClick = () => write(() => downloadCsvExport(url))

  const text = isBusy ? (isMobile ? '…' : 'Готую…') : isMobile ? 'Експорт' : label
  return (
    <button
      type="button"
      className={`kx-export-btn ${size}`}
      title={title}
      aria-busy={isBusy}
      disabled={isBusy}
      onClick={handleClick}
    >
      <Download size={12} strokeWidth={2} aria-hidden="true" />
      {text}
    </button>
  )
}
