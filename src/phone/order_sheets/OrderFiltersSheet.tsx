/*
 * Draws the sheet of order filters and holds no state of its own: a choice goes straight to the
 * caller's handlers and the new values come back as props. The four groups of options share one
 * filters object, while the receipt and returns switches have flags and handlers of their own. The
 * footer only resets or closes, since nothing is left to apply.
 */
import { BottomSheet } from '../BottomSheet'
import { GlassButton, MobileSegmentedControl, PillTabs, SectionLabel } from '../controls'
import {
  DELIVERY_FILTER_OPTIONS,
  orderStatusFilterOptions,
  PACKED_FILTER_OPTIONS,
  PAYMENT_FILTER_OPTIONS,
  type PhoneOrderFilters,
} from '../orderFilters'
import { SwitchRow, tap } from '../screen_kit/pieces'

interface Props {
  mp: string
  value: PhoneOrderFilters
  onChange: (value: PhoneOrderFilters) => void
  fiscal: boolean
  onFiscal: (isOn: boolean) => void
  returns: boolean
  onReturns: (isOn: boolean) => void
  returnsCount: number
  total: number
  loading: boolean
  onReset: () => void
  onClose: () => void
}

export function OrderFiltersSheet(props: Props) {
  const { mp, value, onChange, returnsCount, total, loading, onReset, onClose } = props
  // Gives a control its value and a handler that sends a copy of the whole object with one key
  // replaced: choosing `packed` passes on `status`, `delivery` and `payment` as this render has
  // them.
  const filter = (key: keyof PhoneOrderFilters) => ({
    value: value[key],
    onChange: (chosen: string) => onChange({ ...value, [key]: chosen }),
  })
  // The total is left out while loading, as it may still be that of the former filters.
  const footer = (
    <>
      <GlassButton onClick={tap(onReset)}>Скинути</GlassButton>
      <GlassButton isAccent onClick={tap(onClose)}>
        {loading ? 'Показати…' : `Показати ${total}`}
      </GlassButton>
    </>
  )
  return (
    <BottomSheet title="Фільтри" subtitle="Список оновлюється одразу" onClose={onClose} footer={footer}>
      <SectionLabel isFirst>Статус</SectionLabel>
      <PillTabs label="Статус" options={orderStatusFilterOptions(mp)} {...filter('status')} />
      <SectionLabel>Доставка</SectionLabel>
      <PillTabs label="Доставка" options={DELIVERY_FILTER_OPTIONS} {...filter('delivery')} />
      <SectionLabel>Упаковка</SectionLabel>
      <MobileSegmentedControl label="Упаковка" options={PACKED_FILTER_OPTIONS} {...filter('packed')} />
      <SectionLabel>Оплата</SectionLabel>
      <PillTabs label="Оплата" options={PAYMENT_FILTER_OPTIONS} {...filter('payment')} />
      <SwitchRow
        title="Чекають чек"
        note="Доставлені без фіскального чека"
        isOn={props.fiscal}
        onChange={props.onFiscal}
      />
      <SwitchRow
        title="Повернення в дорозі"
        note={returnsCount > 0 ? `Товар ще не на складі: ${returnsCount}` : 'Товар ще не на складі'}
        isOn={props.returns}
        onChange={props.onReturns}
      />
    </BottomSheet>
  )
}
