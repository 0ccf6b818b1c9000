import { useWrite } from '@/core/api/useWrite'
import { ChoiceButtons } from './ChoiceButtons'
import { saveHideOutOfStock } from './settingsData'

const CHOICES = [
  [false, 'Показувати'],
  [true, 'Приховувати'],
] as const

export function HideOutOfStockToggle({ hide }: { hide: boolean }) {
  const { write, isBusy } = useWrite()
  return (
    <div className="sfs-form">
      <h2>Товари без залишку</h2>
      <ChoiceButtons
        choices={CHOICES}
        value={hide}
        disabled={isBusy}
        onChange={(next) => next !== hide && write(() => saveHideOutOfStock(next))}
      />
    </div>
  )
}
