import type { Dispatch, SetStateAction } from 'react'
import { ToggleSwitch } from '@/ui_kit/ToggleSwitch'
import { DropperShipModeFields } from './DropperShipModeFields'
import { needsPayee, type PaySettings } from './linkDraft'
import { PayeeFields } from './PayeeFields'
import { PriceFields, type PriceFieldsProps } from './PriceFields'
import './linkForm.css'

export interface PayProps {
  pay: PaySettings
  setPay: Dispatch<SetStateAction<PaySettings>>
}

export function DropperLinkFields({ pay, setPay, ...prices }: PayProps & PriceFieldsProps) {
  return (
    <>
      {prices.skus.length > 0 && <PriceFields {...prices} />}
      <DropperShipModeFields pay={pay} setPay={setPay} />
      {pay.ship_mode === 'dropper' && (
        <button
          type="button"
          role="switch"
          className="drop-switch"
          aria-checked={pay.prepay_required}
          onClick={() => setPay({ ...pay, prepay_required: !pay.prepay_required })}
        >
          <span>Дропер спершу оплачує — ТТН після вашого підтвердження оплати</span>
          <ToggleSwitch on={pay.prepay_required} />
        </button>
      )}
      {needsPayee(pay) && <PayeeFields pay={pay} setPay={setPay} />}
    </>
  )
}
