import { formatDayTime } from '@/core/time'
import { hasScanFailed, type ScanStatusRecord, scanNote } from '../competitor'

export function ScanStatusNote({ scan }: { scan: ScanStatusRecord | undefined }) {
  const note = scanNote(scan)
  if (!note) return null
  return (
    <small role="status" data-ink={hasScanFailed(scan) ? 'warning' : undefined}>
      {note}
      {scan?.checked_at && ` · ${formatDayTime(scan.checked_at)}`}
    </small>
  )
}
