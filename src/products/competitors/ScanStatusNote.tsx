import { hasScanFailed, type ScanStatusRecord, scanNote } from '../competitor'
import { shownTime } from '../figures'

export function ScanStatusNote({ scan }: { scan: ScanStatusRecord | undefined }) {
  const note = scanNote(scan)
  if (!note) return null
  return (
    <small role="status" data-ink={hasScanFailed(scan) ? 'warning' : undefined}>
      {note}
      {scan?.checked_at && ` · ${shownTime(scan.checked_at, 'dayDigits')}`}
    </small>
  )
}
