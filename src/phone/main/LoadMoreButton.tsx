import { GlassButton } from '../controls'

export function LoadMoreButton({ left, isLoading, onLoad }: { left: number; isLoading: boolean; onLoad: () => void }) {
  if (left <= 0) return null
  return (
    <GlassButton disabled={isLoading} onClick={onLoad}>
      {isLoading ? 'Завантажую…' : `Завантажити ще (${left})`}
    </GlassButton>
  )
}
