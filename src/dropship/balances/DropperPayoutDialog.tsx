/*
 * Takes the sum for a payout to a dropper or for a correction of his balance, and sends it. Both
 * modes share the sum and the note, but a payout goes out with the row that the payer saw and, if
 * there is one, the request's id, while a correction goes out with a signed amount and needs a
 * reason.
 */
import { Wallet } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { decimalComma, parseAmount } from '@/core/format'
import { ChangedMeanwhile } from '@/core/seen'
import { TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { AmountField } from '@/ui_kit/NumberFields'
import { sumCharacters } from '../dropFormat'
import { type DropperBalanceRow, type DropperPayoutRecord, PLAIN_FAILURE, payableSum } from '../dropper'
import { adjustDropperBalance, payDropper, rereadDropship } from '../dropperData'

const DIRECTIONS = [
  ['minus', 'Дропер винен більше'],
  ['plus', 'Ми винні більше'],
] as const

interface Props {
  row: DropperBalanceRow
  mode: 'pay' | 'adjust'
  /** The request that is being paid. */
  payout?: DropperPayoutRecord
  onClose: () => void
}

export function DropperPayoutDialog({ row, mode, payout, onClose }: Props) {
  const isPay = mode === 'pay'
  // The request's own amount comes first, then what is payable beside the requests: a balance of
  // 500 with 120 requested gives 380. A payable 0 becomes an empty field. This is only the
  // starting value, so a later row does not overwrite what was typed.
  const [typed, setTyped] = useState(isPay ? decimalComma(payout?.amount ?? (payableSum(row) || '')) : '')
  /** What the payer decides by, whatever is read again behind the dialog. */
  const [seen, setSeen] = useState(row)
  const [note, setNote] = useState('')
  // Holds the sign of a correction, because `sumCharacters` strips a typed minus: 150 with 'minus'
  // is sent as -150.
  const [direction, setDirection] = useState<'minus' | 'plus'>('minus')
  const { write, error, setError } = useWrite({ otherwise: PLAIN_FAILURE, reread: rereadDropship })

  async function pay(amount: number) {
    try {
      await payDropper(seen, { amount, note, payout_id: payout?.id ?? null })
    } catch (problem) {
      // The payer's view moves on to the row as it is now, so the next press sends that one;
      // without this each retry would repeat the old row. The error is thrown on so that `write`
      // still learns of the failure.
      if (problem instanceof ChangedMeanwhile) setSeen(problem.now as DropperBalanceRow)
      throw problem
    }
  }
  function save() {
    // Text that can't be read as a sum counts as 0 and is turned down by the next check.
    const amount = parseAmount(typed) ?? 0
    if (amount <= 0) return setError('Вкажіть суму')
    // Payouts leave before the check of the note, which is optional for them.
    if (isPay) return write(() => pay(amount))
    if (!note.trim()) return setError('Вкажіть причину')
    return write(() => adjustDropperBalance(row.link_id, { amount: direction === 'minus' ? -amount : amount, note }))
  }

  return (
    <FormDialog
      isFinal
      icon={Wallet}
      title={isPay ? 'Виплата дроперу' : 'Коригування балансу'}
      subtitle={row.name}
      maxWidth={420}
      submitLabel={isPay ? 'Виплачено' : 'Зберегти'}
      error={error}
      onSubmit={save}
      onClose={onClose}
    >
      {!isPay && (
        <GlassSeg size="sm" ariaLabel="Хто винен" options={DIRECTIONS} value={direction} onChange={setDirection} />
      )}
      <AmountField label="Сума, грн" value={typed} onChange={(text) => setTyped(sumCharacters(text))} />
      <TextField
        label={isPay ? 'Коментар (за бажанням)' : 'Причина'}
        placeholder={isPay ? undefined : 'напр. «повернув брак»'}
        value={note}
        onChange={setNote}
      />
      {payout?.card && (
        <span>
          Картка дропера: <b className="kx-mono">{payout.card}</b>
        </span>
      )}
    </FormDialog>
  )
}
