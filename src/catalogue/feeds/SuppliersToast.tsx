import { useMemo } from 'react'
import { FloatingToast } from '@/ui_kit/FloatingToast'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'

export interface Notice {
  ok: boolean
  text: string
  /** It takes longer to read. */
  long?: boolean
}
export type Toast = (notice: Notice) => void

export function SuppliersToast({ notice, onChange }: { notice: Notice | null; onChange: (notice: null) => void }) {
  const toast = useMemo(() => notice && { ok: notice.ok, msg: notice.text }, [notice])
  return (
    <ThemedPortal>
      <div className="feed-toast">
        <FloatingToast toast={toast} shownMs={notice?.long ? 9_000 : 4_000} onClose={() => onChange(null)} />
      </div>
    </ThemedPortal>
  )
}
