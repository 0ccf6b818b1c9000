/*
 * Tells the user, after goods are written off, that profit has not changed, and offers a shortcut
 * to add the loss as an expense in finance.
 */
import { showToast } from '@/core/events'
import { formatUah } from '@/core/format'
import { handOff } from '@/core/handoff'
import { canSeeCosts, canSeePage } from '@/core/rights'
import { openAddress } from '@/ui_kit/useModalHistory'

/**
 * Milliseconds the toast stays up.
 */
const READ_MS = 12_000

/** What breaks or spoils lowers no profit until somebody enters it as an expense. */
export function tellWrittenOff(quantity: string, cost: number) {
  // Negating the whole condition also stops a NaN cost, which a plain "cost <= 0" would let
  // through. The finance right is needed because the action leads to that page.
  if (!(cost > 0 && canSeeCosts() && canSeePage('finance'))) return
  showToast({
    ok: true,
    title: `Списано ${quantity} собівартістю ${formatUah(cost)}`,
    text: 'Прибуток від цього не зменшується. Якщо це втрата, внесіть її у «Витрати».',
    ms: READ_MS,
    action: { label: 'Додати витрату', run: () => handOff('finance-add', {}, () => openAddress('#finance')) },
  })
}
