/*
 * Edits today's spend of one campaign item and saves it on leaving the field, without a button.
 * The first keystroke turns typed into a string, which then hides the server's value until the
 * entry has been dealt with. Enter merely blurs the input, so it takes the same path to save as a
 * click elsewhere.
 */
import { useState } from 'react'
import { decimalComma } from '@/core/format'
import { useSaveOnLeave } from '@/ui_kit/useSaveOnLeave'
import { adsFormatMoney, adsParseNumber } from '../adsFormat'
import type { AdCampaignItemRecord } from '../campaign'
import { saveSpend } from '../campaignData'
import { creativeNumber } from '../creative'
import type { Toast } from '../hub/tabs'
import { useToastedWrite } from '../hub/useHubToast'

export function DailySpendInput({
  item,
  currency,
  toast,
}: {
  item: AdCampaignItemRecord
  currency: string
  toast: Toast
}) {
  // Null while nothing is typed: only then does the field follow the server.
  const [typed, setTyped] = useState<string | null>(null)
  const { leaving } = useSaveOnLeave(typed !== null, save)
  const { run, isBusy, hasFailed, forgetFailure } = useToastedWrite(toast)
  const saved = item.spend_today
  const number = creativeNumber(item.creative)

  async function save() {
    if (typed === null) return
    // A field cleared to blanks means zero, not an error.
    const amount = typed.trim() ? adsParseNumber(typed) : 0
    if (amount === null || amount < 0) toast('Витрата — число, напр. 3,40', true)
    else if (Math.abs(amount - saved) >= 0.005) {
      // Less than half a cent is no change: with 3.40 saved, typing 3.404 differs by 0.004, so
      // nothing is sent and the field returns to 3.40.
      const doneText = `${number}: витрата за сьогодні ${adsFormatMoney(amount, currency)}`
      // After a failed save typed stays as it is, so the amount remains in the field for another
      // try.
      if (!(await run(() => saveSpend(item.id, amount), doneText))) return
    }
    forgetFailure()
    setTyped(null)
  }

  return (
    <span className="ah-spend" data-saving={isBusy}>
      <span>{currency === 'UAH' ? '₴' : '$'}</span>
      <input
        className="ah-input"
        inputMode="decimal"
        placeholder="0"
        aria-label={`Витрата сьогодні ${number}`}
        readOnly={isBusy}
        // The next group's news takes the notice of a failure away.
        aria-invalid={hasFailed && typed !== null}
        data-kept
        value={typed ?? (saved ? decimalComma(saved) : '')}
        onChange={({ target }) => setTyped(target.value)}
        onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
        {...leaving}
      />
    </span>
  )
}
