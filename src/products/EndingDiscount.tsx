import { formatUah } from '@/core/format'
import { Note } from '@/ui_kit/Note'

/** Beside a price form without a discount, while one runs. */
export const EndingDiscount = ({ price }: { price: number | null }) => (
  <Note tone="warning">
    Зараз діє знижка: покупець платить {formatUah(price, { digits: 'exact' })}. Якщо зберегти ціну без знижки, вона
    закінчиться.
  </Note>
)
