import { useState } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { useShops } from '@/core/shop'
import { SelectField } from '@/ui_kit/Field'
import { AmountField } from '@/ui_kit/NumberFields'
import { SegField } from '@/ui_kit/SegField'
import { sumCharacters } from '../dropFormat'
import type { ShipMode } from '../dropper'
import type { PayProps } from './DropperLinkFields'
import type { TypedTerm } from './linkDraft'

const MODES = [
  ['dropper', 'Дропер своєю ТТН'],
  ['seller', 'Ми, з наложкою'],
] as const
const EXPLANATIONS: Record<ShipMode, string> = {
  dropper: 'Дропер оформлює ТТН зі свого ключа Нової Пошти й отримує гроші покупця сам.',
  seller:
    'ТТН з вашого ФОПа, накладений платіж — ціна для покупця від дропера. Дроперу нараховується різниця з його ціною, коли посилку заберуть; за відмову — утримується доставка.',
}
const TERMS: readonly (readonly [term: TypedTerm, label: string, placeholder: string])[] = [
  ['seller_prepay', 'Застава з дропера, грн', 'без застави'],
  ['hold_days', 'Холд після отримання, днів', '7'],
  ['debt_limit', 'Ліміт боргу дропера, грн', '300'],
  ['refusal_fee', 'Утримання за відмову, грн', 'доставка ×2'],
  ['cod_fee_pct', 'Комісія контролю оплати, %', '0'],
]

export function DropperShipModeFields({ pay, setPay }: PayProps) {
  const { shops } = useShops()
  const [openedWith] = useState(pay.ship_mode)
  function choose(ship_mode: ShipMode) {
    // Whoever begins to ship gets the buyers' money: the ФОП that the workspace shows, where it can.
    const isNew = ship_mode === 'seller' && openedWith !== 'seller'
    const sender = isNew && shops?.find(({ id, has_np }) => has_np && String(id) === getActiveShopId())
    setPay({ ...pay, ship_mode, ...(sender && { ship_shop_id: pay.ship_shop_id ?? sender.id }) })
  }
  return (
    <>
      <SegField label="Хто відправляє" options={MODES} value={pay.ship_mode} onChange={choose}>
        <span className="kx-hint">{EXPLANATIONS[pay.ship_mode]}</span>
      </SegField>
      {pay.ship_mode === 'seller' && <SellerTermFields pay={pay} setPay={setPay} />}
    </>
  )
}

function SellerTermFields({ pay, setPay }: PayProps) {
  const { shops = [] } = useShops()
  const chosen = pay.ship_shop_id
  const senders = shops
    // One that was switched off since goes on sending until another is chosen.
    .filter(({ id, is_active }) => is_active !== false || id === chosen)
    .map(({ id, name }) => [String(id), name] as const)
  if (chosen && !shops.some(({ id }) => id === chosen)) senders.push([String(chosen), '—'])
  return (
    <div className="drop-terms">
      <SelectField
        label="ФОП-відправник"
        options={[['', 'Перший ФОП з Новою Поштою'], ...senders]}
        value={String(chosen ?? '')}
        onChange={(id) => setPay({ ...pay, ship_shop_id: id ? Number(id) : null })}
      />
      {TERMS.map(([term, label, placeholder]) => (
        <AmountField
          key={term}
          label={label}
          placeholder={placeholder}
          value={pay[term]}
          onChange={(typed) => setPay({ ...pay, [term]: sumCharacters(typed) })}
        />
      ))}
    </div>
  )
}
