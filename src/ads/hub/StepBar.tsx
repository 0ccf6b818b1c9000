/*
 * Draws a row of numbered steps and reports the one clicked; the parent owns the current step and
 * decides which are closed.
 */
import { Check } from 'lucide-react'

interface Props {
  titles: readonly string[]
  current: number
  isClosed?: (step: number) => boolean
  onChoose: (step: number) => void
}
/**
 * Steps count from 0 and are shown from 1: with current 2, the first two have a check mark and the
 * third shows 3. Titles serve as keys, so they must differ.
 */
export const StepBar = ({ titles, current, isClosed, onChoose }: Props) => (
  <nav className="ah-steps" aria-label="Кроки">
    {titles.map((title, step) => (
      <button
        key={title}
        type="button"
        aria-label={title}
        aria-current={step === current && 'step'}
        data-done={step < current}
        disabled={isClosed?.(step)}
        onClick={() => onChoose(step)}
      >
        {step < current ? <Check size={14} aria-hidden="true" /> : <span>{step + 1}</span>}
        <span className="ah-step-title">{title}</span>
      </button>
    ))}
  </nav>
)
