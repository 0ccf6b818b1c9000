import { CircleCheck, ScanBarcode } from 'lucide-react'
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { errorText, isRefusal } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { decimalComma, normKey, orderNoLabel } from '@/core/format'
import { ChangedMeanwhile } from '@/core/seen'
import { formatShortDateTime } from '@/core/time'
import { playErrorBuzz } from '@/core/tones'
import { isCanceledStatus } from '@/core/vocab/orderStatuses'
import type { OrderDetail } from '@/orders/order'
import { packOrder } from '@/orders/orderWrites'
import { Button } from '@/ui_kit/Button'
import { CameraButton, CameraView } from '@/ui_kit/CameraView'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { ScannerField } from '@/ui_kit/ScannerField'
import { Thumb } from '@/ui_kit/Thumb'
import { useCodeReader } from '@/ui_kit/useCodeReader'
import { hasSameOrders, lookInside, ordersToPack, type PickedParcel, withOrder } from './scan/pickedParcel'
import { inBox, neededGoods, pickingProgress, type ScanCounts, scannedPieces, withPieces } from './scan/picking'
import { CAMERA_PROBLEMS, type ScanMessage } from './scan/scanMessage'
import { resolveCode } from './scanData'
import { shownSku } from './stock'
import './scan/scan.css'
import './OrderPickingDialog.css'

const OTHER_ORDERS = 'Склад посилки щойно змінився. Перевірте товари й натисніть ще раз.'

interface Props {
  order: OrderDetail
  onClose: () => void
}

/** Whether everything that belongs into the parcel is in it, each unit by its code. */
export default function OrderPickingDialog({ order, onClose }: Props) {
  const [parcel, setParcel] = useState<PickedParcel>({ seen: [order], laidIn: [] })
  const { seen, laidIn } = parcel
  const [first] = seen
  const [isWhole, setWhole] = useState(!first.ttn)
  const toPack = useMemo(() => ordersToPack(parcel), [parcel])
  const lines = useMemo(() => toPack.flatMap(({ items }) => items), [toPack])
  const goods = useMemo(() => neededGoods(lines), [lines])
  const [counts, setCounts] = useState<ScanCounts>({})
  const [message, setMessage] = useState<ScanMessage>()
  const { isBusy: isSaving, write } = useWrite({ staysBusy: true })
  const rows = useRef<HTMLUListElement>(null)
  const { needed, picked, left, isComplete } = pickingProgress(goods, counts)
  const warn = (text: string) => setMessage({ tone: 'warning', text })
  const reader = useCodeReader({ onCode: handleCode, onProblem: (problem) => warn(CAMERA_PROBLEMS[problem]) })

  /** False: other orders have this number since it was last looked at. */
  async function lookAgain(): Promise<boolean> {
    const now = await lookInside(parcel)
    setParcel(now)
    return hasSameOrders(parcel, now)
  }
  const findMates = useEffectEvent(() =>
    lookAgain()
      .catch(() => warn('Не вдалося дізнатися, чи їде в цій посилці ще одне замовлення. Перевірте номер накладної.'))
      .finally(() => setWhole(true)),
  )
  useEffect(() => {
    if (first.ttn) void findMates()
  }, [first.ttn])

  // The card reads the order again all the time: what others do with it meanwhile concerns this box.
  const isCanceled = isCanceledStatus(order.status)
  if (isCanceled && !isCanceledStatus(first.status)) setParcel(withOrder(parcel, order))
  else if (order.ttn && !first.ttn) setParcel(withOrder(parcel, { ...first, ttn: order.ttn }))
  const isPackedBeside = !isSaving && !first.packed_at && order.packed_at

  async function handleCode(code: string) {
    try {
      const { found, sku, name } = await resolveCode(code)
      const key = found ? normKey(sku) : ''
      const pieces = scannedPieces(lines, key)
      const row = goods.findIndex((one) => pieces.some((piece) => piece.key === one.key))
      if (row >= 0) {
        setCounts((known) => withPieces(known, pieces))
        setMessage({ tone: 'success', text: `✓ ${name || key}` })
        rows.current?.children[row]?.scrollIntoView({ block: 'nearest' })
        navigator.vibrate?.(35)
      } else {
        playErrorBuzz()
        warn(found ? `Цього товару немає в замовленні: ${name || key}` : `Невідомий код ${code}`)
      }
    } catch {
      warn('Помилка зчитування')
    }
  }

  async function handlePack(close: () => void) {
    if (!isComplete && !confirm('Ще не все зібрано. Позначити замовлення зібраним все одно?')) return
    async function pack() {
      if (!(await lookAgain().catch(() => true))) {
        warn(OTHER_ORDERS)
        throw new Error(OTHER_ORDERS)
      }
      for (const one of toPack) {
        const see = (now: OrderDetail) => setParcel((known) => withOrder(known, now))
        await packOrder(one).catch((problem) => {
          if (problem instanceof ChangedMeanwhile) see(problem.now as OrderDetail)
          warn(isRefusal(problem) ? 'помилка' : errorText(problem))
          throw problem
        })
        // Where the next one fails, a second try would take this for somebody else's parcel.
        see({ ...one, packed_at: new Date().toISOString() })
      }
    }
    if (await write(pack)) close()
  }

  return (
    <Dialog
      icon={ScanBarcode}
      title="Комплектування замовлення"
      subtitle={`${decimalComma(picked)}/${decimalComma(needed)} шт зібрано`}
      headerActions={<CameraButton reader={reader} />}
      onClose={onClose}
    >
      {(close) => (
        <>
          <div className="lg-body picking">
            <ScannerField isWaiting={!reader.isOn} onCode={reader.read} />
            <CameraView reader={reader} />
            {toPack.length > 1 && (
              <Note>
                В одній посилці {toPack.length} замовлення: {toPack.map(orderNoLabel).join(', ')}
              </Note>
            )}
            {laidIn.length > 0 && (
              <Note tone="warning">
                {laidIn.map(orderNoLabel).join(', ')} вже запаковано під цим номером: покладіть решту в ту саму посилку.
              </Note>
            )}
            {isPackedBeside && (
              <Note tone="warning" isNews>
                Хтось уже запакував це замовлення ({formatShortDateTime(order.packed_at)}). Перевірте, чи немає другої
                посилки.
              </Note>
            )}
            {seen
              .filter(({ status }) => isCanceledStatus(status))
              .map((one) => (
                <ErrorNote key={one.id}>
                  {orderNoLabel(one)} скасовано — {toPack.length > 0 ? 'його товарів не кладіть' : 'не відправляти'}
                </ErrorNote>
              ))}
            <div role="status">
              {message && (
                <p className="scan-message" data-tone={message.tone}>
                  {message.text}
                </p>
              )}
            </div>
            <ul ref={rows}>
              {goods.map((one) => {
                const count = inBox(one, counts)
                const isDone = count >= one.quantity
                const isTooMany = count > one.quantity
                return (
                  <li key={one.key} data-done={isDone || undefined} data-surplus={isTooMany || undefined}>
                    <Thumb url={one.image_url} size={44} />
                    <span>
                      <span>{one.name}</span>
                      <small className="kx-mono">{shownSku(one.key)}</small>
                    </span>
                    <b>
                      {isDone && !isTooMany && <CircleCheck size={17} aria-hidden="true" />}
                      {decimalComma(count)}
                      {isTooMany ? ' з ' : '/'}
                      {decimalComma(one.quantity)}
                    </b>
                  </li>
                )
              })}
            </ul>
          </div>
          <DialogFooter className="picking-foot">
            <span data-done={isComplete || undefined}>
              {isComplete ? 'Все зібрано ✓' : `Лишилось ${decimalComma(left)} шт`}
            </span>
            {toPack.length > 0 && (
              <Button
                size="lg"
                kind="primary"
                disabled={!isWhole}
                isBusy={isSaving}
                busyLabel="Зберігаю…"
                onClick={() => handlePack(close)}
              >
                Зібрано
              </Button>
            )}
          </DialogFooter>
        </>
      )}
    </Dialog>
  )
}
