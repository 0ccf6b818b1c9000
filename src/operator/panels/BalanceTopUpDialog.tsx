/*
 * Asks how much money a service account holds after a top-up, on which day that was and below what
 * sum to warn. The typed texts stay as strings in state and are parsed on submit. The result goes
 * to saveTopUp together with the record the form began with.
 */
import { Wallet } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { parseDateNoon } from '@/core/dayTexts'
import { parseAmount } from '@/core/format'
import { localToday } from '@/core/time'
import { DateField } from '@/ui_kit/DateField'
import { Field, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import type { ServiceBalanceRecord } from '../panelRecords'
import { saveTopUp, THRESHOLD, thresholdOf } from './panelData'

/**
 * Returns undefined both for text that parseAmount cannot read and for a negative sum. Zero is a
 * valid amount, so callers must compare with undefined and not test for truthiness.
 */
function dollarsOf(typed: string) {
  const sum = parseAmount(typed)
  return sum !== null && sum >= 0 ? sum : undefined
}

export function BalanceTopUpDialog({ bal, onClose }: { bal: ServiceBalanceRecord; onClose: () => void }) {
  const [sum, setSum] = useState('')
  const [day, setDay] = useState(localToday)
  // Keeps the record from the first render even if the prop changes later, because saveTopUp
  // compares the typed threshold with what the form started from.
  const [opened] = useState(bal)
  const [threshold, setThreshold] = useState(() => String(thresholdOf(bal)))
  const { write, error, setError } = useWrite({ otherwise: 'Не вдалося зберегти' })

  function handleSubmit() {
    const topup_usd = dollarsOf(sum)
    if (topup_usd === undefined) return setError('Вкажіть суму')
    // Today or a cleared date sends no topup_at at all. Another day goes out as the ISO form of
    // what parseDateNoon returns.
    const topup_at = day && day !== localToday() ? parseDateNoon(day).toISOString() : undefined
    // An empty or unreadable threshold becomes undefined here and does not stop the save; the
    // service then keeps its current one.
    return write(() => saveTopUp(opened, { topup_usd, topup_at, threshold_usd: dollarsOf(threshold) }))
  }

  return (
    <FormDialog
      isFinal
      icon={Wallet}
      title="Я поповнив"
      subtitle={bal.title}
      maxWidth={420}
      zIndex={2100}
      canSubmit={sum.trim() !== ''}
      error={error}
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      <p className="adm-dim">
        Вкажіть, скільки зараз на рахунку після поповнення. Далі залишок рахуємо самі: мінус витрати з нашого журналу.
      </p>
      <TextField
        label="Сума на рахунку, $"
        inputMode="decimal"
        placeholder="20"
        autoFocus
        value={sum}
        onChange={setSum}
      />
      <Field label="Дата поповнення">
        {(control) => <DateField {...control} max={localToday()} value={day} onChange={setDay} />}
      </Field>
      <TextField label={THRESHOLD} inputMode="decimal" value={threshold} onChange={setThreshold} />
    </FormDialog>
  )
}
