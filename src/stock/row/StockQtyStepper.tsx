import { Minus, Plane, Plus } from 'lucide-react'
import { useChosen } from '@/core/api/useChoices'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { IconButton } from '@/ui_kit/IconButton'
import { InlineInput, useInlineEdit } from '@/ui_kit/InlineInput'
import { qtyTone } from '../stockList'
import { parseWhole } from '../typed'
import { qtyKey } from './useRowActions'

interface Props {
  sku: string
  /** Null: nobody counts these goods. */
  value: number | null
  planeCount: number
  /** `seen` stood there when the field was opened. */
  onSet: (qty: number, seen: number | null) => void
  onMinus: () => void
  onPlus: () => void
  onPlane: () => void
}
const UNTRACKED_HINT =
  'На маркетплейсі «в наявності» без кількості — склад їх не веде. Клікніть і вкажіть кількість, щоб вести облік'

export function StockQtyStepper({ sku, value: stored, planeCount, onSet, onMinus, onPlus, onPlane }: Props) {
  const value = useChosen(qtyKey(sku), stored)
  const edit = useInlineEdit()
  const mayChange = canDo('stock_edit')
  function handleTyped(text: string, opened: string) {
    const qty = parseWhole(text)
    if (qty !== null && qty !== value) onSet(qty, parseWhole(opened))
  }
  return (
    <div className="stock-stepper">
      <IconButton
        icon={Minus}
        className="kx-step-btn"
        title="Списати −1 шт зі складу (брак / зразок / помилка обліку)"
        aria-label="Списати 1"
        disabled={!mayChange || (value ?? 0) <= 0}
        onClick={onMinus}
      />
      {edit.isEditing ? (
        <InlineInput
          className="kx-input stock-qty"
          aria-label="Залишок, шт"
          placeholder="шт"
          inputMode="numeric"
          initial={String(value ?? '')}
          onSave={handleTyped}
          onClose={edit.close}
        />
      ) : (
        <button
          ref={edit.opener}
          type="button"
          className="stock-qty stk-toned"
          data-tone={qtyTone(value)}
          disabled={!mayChange}
          title={mayChange ? (value === null ? UNTRACKED_HINT : 'Змінити залишок') : NO_RIGHT_TEXT}
          onClick={edit.open}
        >
          {value ?? 'є'}
          {value === null && <small>без к-сті</small>}
        </button>
      )}
      <IconButton
        icon={Plus}
        className="kx-step-btn"
        title="Прихід нової партії (кількість + собівартість + дата)"
        disabled={!mayChange}
        onClick={onPlus}
      />
      {planeCount > 0 ? (
        <button
          type="button"
          className="kx-pill"
          data-tone="info"
          title={`${planeCount} шт в дорозі — клікни щоб керувати`}
          aria-label="В дорозі"
          onClick={onPlane}
        >
          <Plane size={12} aria-hidden="true" /> {planeCount}
        </button>
      ) : (
        <IconButton
          icon={Plane}
          className="kx-step-btn"
          title="Додати цей товар «в дорогу» (замовив, ще їде)"
          aria-label="В дорозі"
          disabled={!mayChange}
          onClick={onPlane}
        />
      )}
    </div>
  )
}
