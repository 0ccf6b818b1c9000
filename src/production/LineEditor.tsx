import { Plus, X } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { type Keyed, keyed, withChange, without } from '@/stock/keyedRows'
import { Button } from '@/ui_kit/Button'
import { IconButton } from '@/ui_kit/IconButton'
import { figureMarks } from '@/ui_kit/NumberFields'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { useMaterials } from './productionData'
import type { MaterialRecord } from './records'

interface Props<Line> {
  label: string
  lines: readonly Keyed<Line>[]
  onChange: (lines: Keyed<Line>[]) => void
  blank: Line
  addLabel: string
  /** Beside the button that adds a line. */
  actions?: ReactNode
  children: (line: Keyed<Line>, change: (part: Partial<Keyed<Line>>) => void) => ReactNode
}
/** The lines of a recipe, a write-off, a purchase or a document. */
export function LineEditor<Line extends object>({
  label,
  lines,
  onChange,
  blank,
  addLabel,
  actions,
  children,
}: Props<Line>) {
  return (
    <div className="kx-field prod-lines">
      <span className="lg-label lg-label--soft">{label}</span>
      <ul aria-label={label}>
        {lines.map((line) => (
          <li key={line.key}>
            {children(line, (part) => onChange(withChange(lines, line.key, part)))}
            <IconButton icon={X} title="Прибрати рядок" onClick={() => onChange(without(lines, line.key))} />
          </li>
        ))}
      </ul>
      <div className="kx-wrap">
        <Button icon={Plus} onClick={() => onChange([...lines, keyed(blank)])}>
          {addLabel}
        </Button>
        {actions}
      </div>
    </div>
  )
}

interface InputProps extends Omit<ComponentProps<'input'>, 'onChange' | 'value'> {
  label: string
  value: string
  onChange: (text: string) => void
}
/** A narrow field of a line; for a figure, unless told otherwise. */
export const LineInput = ({ label, onChange, className = 'prod-line-figure', ...input }: InputProps) => (
  <input
    inputMode="decimal"
    autoComplete="off"
    aria-label={label}
    className={`lg-input ${className}`}
    {...(input.inputMode !== 'text' && figureMarks(input.value))}
    {...input}
    onChange={({ target }) => onChange(target.value)}
  />
)

export const materialOf = (materials: readonly MaterialRecord[], id: string) =>
  materials.find((one) => String(one.id) === id)

interface ChoiceProps {
  materials: readonly MaterialRecord[]
  value: string
  onChange: (id: string) => void
}
export const MaterialChoice = ({ materials, value, onChange }: ChoiceProps) => (
  <select
    className="lg-input prod-line-main"
    aria-label="Сировина"
    value={value}
    onChange={({ target }) => onChange(target.value)}
  >
    <option value="">— сировина —</option>
    {materials.map(({ id, code, name }) => (
      <option key={id} value={id}>
        {code} · {name}
      </option>
    ))}
  </select>
)

export const LineQuantity = ({
  unit,
  ...input
}: {
  value: string
  unit?: string
  onChange: (text: string) => void
}) => (
  <div className="kx-with-unit prod-line-quantity">
    <LineInput label="Кількість" placeholder="к-сть" className="" {...input} />
    <span>{unit}</span>
  </div>
)

/** The materials to choose from, and what to say where they could not be read. */
export function useMaterialChoices() {
  const { data, error, mutate } = useMaterials()
  return {
    materials: data?.items ?? [],
    hasNone: data?.items.length === 0,
    problem: !data && error && <ReadProblem onRetry={() => mutate()}>Не вдалося завантажити сировину</ReadProblem>,
  }
}
