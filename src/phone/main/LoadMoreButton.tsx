import { GlassButton } from '../controls'

export function LoadMoreButton({ left, isLoading, onLoad }: { left: number; isLoading: boolean; onLoad: () => void }) {
  if (left <= 0) return null
  return (
    <GlassButton isBusy={isLoading} busyLabel="Завантажую…" onClick={onLoad}>
      Завантажити ще ({left})
    </GlassButton>
  )
}
