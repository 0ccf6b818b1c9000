import { CircleCheck, ScanBarcode } from 'lucide-react'
import { useMemo, useRef, useState } from 'react'
import { errorText, isRefusal } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { decimalComma, normKey } from '@/core/format'
import { ChangedMeanwhile } from '@/core/seen'
import { playErrorBuzz } from '@/core/tones'
import type { OrderDetail } from '@/orders/order'
import { packOrder } from '@/orders/orderWrites'
import { Button } from '@/ui_kit/Button'
import { CameraButton, CameraView } from '@/ui_kit/CameraView'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ScannerField } from '@/ui_kit/ScannerField'
import { Thumb } from '@/ui_kit/Thumb'
import { useCodeReader } from '@/ui_kit/useCodeReader'
import { inBox, neededGoods, pickingProgress, type ScanCounts, scannedPieces, withPieces } from './scan/picking'
import { CAMERA_PROBLEMS, type ScanMessage } from './scan/scanMessage'
import { resolveCode } from './scanData'
import { shownSku } from './stock'
import './scan/scan.css'
import './OrderPickingDialog.css'

interface Props {
  order: OrderDetail
  onClose: () => void
}

/** Whether everything that belongs into the parcel is in it, each unit by its code. */
export default function OrderPickingDialog({ order, onClose }: Props) {
  /** What the packer goes by. */
  const [seen, setSeen] = useState(order)
  const goods = useMemo(() => neededGoods(seen.items), [seen.items])
  const [counts, setCounts] = useState<ScanCounts>({})
  const [message, setMessage] = useState<ScanMessage>()
  const { isBusy: isSaving, write } = useWrite({ staysBusy: true })
  const rows = useRef<HTMLUListElement>(null)
  const { needed, picked, left, isComplete } = pickingProgress(goods, counts)
  const warn = (text: string) => setMessage({ tone: 'warning', text })
  const reader = useCodeReader({ onCode: handleCode, onProblem: (problem) => warn(CAMERA_PROBLEMS[problem]) })

  async function handleCode(code: string) {
    try {
      const { found, sku, name } = await resolveCode(code)
      const key = found ? normKey(sku) : ''
      const pieces = scannedPieces(seen.items, key)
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
    const pack = () =>
      packOrder(seen).catch((problem) => {
        if (problem instanceof ChangedMeanwhile) setSeen(problem.now)
        warn(isRefusal(problem) ? 'помилка' : errorText(problem))
        throw problem
      })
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
            <Button size="lg" kind="primary" isBusy={isSaving} busyLabel="Зберігаю…" onClick={() => handlePack(close)}>
              Зібрано
            </Button>
          </DialogFooter>
        </>
      )}
    </Dialog>
  )
}
