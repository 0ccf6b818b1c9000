import type { FormEvent } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { keptAt, useKept } from '@/core/unsaved'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { SelectField, TextField } from '@/ui_kit/Field'
import { MANUAL_CARRIERS, type ManualCarrier, saveTtn } from '../waybillData'

const keyOf = (orderPk: number) => `own-waybill:${orderPk}`
/** Typed and not saved: a press beside the card closes it, and the block moves when a number comes from elsewhere. */
export function typedTtn(orderPk: number, currentTtn: string): string | undefined {
  const draft = keptAt<string>(keyOf(orderPk))?.trim()
  return draft && draft !== currentTtn ? draft : undefined
}

interface Props {
  orderPk: number
  initial: string
  carrier: ManualCarrier
  /** Only where the channel asks for the carrier. */
  onCarrier?: (carrier: ManualCarrier) => void
  onClose: () => void
}
/** A waybill that was made elsewhere is typed in. */
export function ManualTtn({ orderPk, initial, carrier, onCarrier, onClose }: Props) {
  const [text, setText, dropText] = useKept(keyOf(orderPk), initial)
  const { isBusy, failure, write } = useWrite({ staysBusy: true })

  function close() {
    dropText()
    onClose()
  }
  async function handleSave(event: FormEvent) {
    event.preventDefault()
    const ttn = text.trim()
    if (!ttn) return close()
    if (isBusy) return
    const save = async () => {
      await saveTtn(orderPk, ttn, carrier)
      // The new number moves the block, and this form is gone by now.
      dropText()
    }
    if (await write(save)) close()
  }

  return (
    <form className="wb-block" onSubmit={handleSave}>
      <TextField
        label="Номер ТТН (ручний ввід)"
        placeholder="напр. 20451234567890"
        isMono
        autoFocus={!NO_AUTO_KEYBOARD}
        value={text}
        onChange={setText}
      />
      {onCarrier && (
        <SelectField
          label="Перевізник"
          value={carrier}
          options={MANUAL_CARRIERS}
          onChange={(key) => onCarrier(key as ManualCarrier)}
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
