/*
 * Shows one notice in a floating toast inside a themed portal. The parent owns the notice: closing
 * hands it null through onChange, and a long one gets 9 seconds instead of 4.
 */
import { FloatingToast } from '@/ui_kit/FloatingToast'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'

export interface Notice {
  ok: boolean
  msg: string
  /** It takes longer to read. */
  long?: boolean
}
export type Toast = (notice: Notice) => void

export function SuppliersToast({ notice, onChange }: { notice: Notice | null; onChange: (notice: null) => void }) {
  return (
    <ThemedPortal>
      <div className="feed-toast">
        <FloatingToast toast={notice} shownMs={notice?.long ? 9_000 : 4_000} onClose={() => onChange(null)} />
      </div>
    </ThemedPortal>
  )
}
