import { type FormEvent, useRef } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { readKept } from '@/core/kept'
import { ChangedMeanwhile } from '@/core/seen'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { useKept } from '@/core/useKept'
import { byOrder } from '@/orders/byOrder'
import type { OrderTtnBlockProps } from '@/orders/cardParts'
import { type OrderDetail, typedTtn } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { SelectField, TextField } from '@/ui_kit/Field'
import { useResting } from '@/ui_kit/useResting'
import { likelyType } from '../carrierChoice'
import { MANUAL_CARRIERS, type ManualCarrier, saveTtn } from '../manualTtnData'

interface Typed {
  text: string
  /** The order's number when the typing began. */
  seen: string
}
const keyOf = (orderPk: number) => `own-waybill:${orderPk}`
/** Typed and not saved: a press beside the card closes it, and the block moves when a number comes from elsewhere. */
export function isTtnTyped(orderPk: number, currentTtn: string): boolean {
  const ttn = typedTtn(readKept<Typed>(keyOf(orderPk))?.text ?? '')
  return Boolean(ttn) && ttn !== currentTtn
}
/** Whose number was typed in last. */
const carriers = byOrder<ManualCarrier>()

interface Props extends Pick<OrderTtnBlockProps, 'orderPk' | 'marketplace' | 'currentTtn' | 'order'> {
  onClose: () => void
}
/** A waybill that was made elsewhere is typed in. */
export function ManualTtn({ orderPk: id, marketplace, currentTtn, order, onClose }: Props) {
  const [{ text, seen }, setTyped, dropTyped] = useKept<Typed>(keyOf(id), { text: currentTtn, seen: currentTtn })
  const [likely] = MANUAL_CARRIERS.find(([type]) => marketplace === 'prom' && type === likelyType(order)) ?? []
  const carrier = carriers.use(id) ?? likely ?? 'nova_poshta'
  const { isBusy, failure, write } = useWrite({ staysBusy: true })
  const form = useRef<HTMLFormElement>(null)
  useResting(form, isBusy)

  function close() {
    dropTyped()
    onClose()
  }
  async function save(ttn: string) {
    try {
      await saveTtn({ id, ttn: seen }, ttn, carrier)
    } catch (problem) {
      if (problem instanceof ChangedMeanwhile) setTyped({ text, seen: (problem.now as OrderDetail).ttn })
      throw problem
    }
    // The new number moves the block, and this form is gone by now.
    dropTyped()
  }
  async function handleSave(event: FormEvent) {
    event.preventDefault()
    const ttn = typedTtn(text)
    if (!ttn) return close()
    if (!isBusy && (await write(() => save(ttn)))) close()
  }

  return (
    <form ref={form} className="wb-block" onSubmit={handleSave}>
      <TextField
        label="Номер ТТН (ручний ввід)"
        placeholder="напр. 20451234567890"
        isMono
        autoFocus={!NO_AUTO_KEYBOARD}
        value={text}
        // A scanned number takes the place of the old or refused one. Half a number stays: its writer may come back
        // from another window, where he has looked up the rest.
        onFocus={({ target }) => (text === currentTtn || failure) && target.select()}
        onChange={(typed) => setTyped({ text: typed, seen })}
      />
      {marketplace === 'prom' && (
        <SelectField
          label="Перевізник"
          value={carrier}
          options={MANUAL_CARRIERS}
          onChange={(key) => carriers.set(id, key as ManualCarrier)}
        />
      )}
      <ErrorNote>{failure && errorText(failure, 'помилка')}</ErrorNote>
      <div className="wb-buttons">
        <Button type="submit" kind="primary" isBusy={isBusy} busyLabel="Зберігаю…">
          Зберегти
        </Button>
        <Button disabled={isBusy} onClick={close}>
          Скасувати
        </Button>
      </div>
    </form>
  )
}
