import { Minus, Plus, ScanBarcode, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { CODE_WAITS, useUntilAnswered } from '@/core/api/useUntilAnswered'
import { useWrite } from '@/core/api/useWrite'
import { playErrorBuzz } from '@/core/tones'
import { Button } from '@/ui_kit/Button'
import { CameraButton, CameraView } from '@/ui_kit/CameraView'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import { PiecesInput } from '@/ui_kit/PiecesInput'
import { ScannerField } from '@/ui_kit/ScannerField'
import { Thumb } from '@/ui_kit/Thumb'
import { useCodeReader } from '@/ui_kit/useCodeReader'
import { AnnouncedNote } from '../AnnouncedNote'
import { useAnnounced } from '../announced'
import {
  arrivedLines,
  type IntakeLine,
  intakeItems,
  linkedCode,
  relinked,
  type ScannedGoods,
  withUnit,
} from '../intake'
import { FigureInput, LineText } from '../pieces'
import { linkCode, resolveCode, takeIntoStock } from '../scanData'
import { shownSku } from '../stock'
import { rereadStock } from '../stockData'
import { useUnknownCodes } from '../useUnknownCodes'
import { CodeLinkBox } from './CodeLinkBox'
import { CAMERA_PROBLEMS, type ScanMessage } from './scanMessage'
import './scan.css'

/** Goods come into the stock unit by unit, by their codes. */
export default function ScannerIntakeDialog({ onClose }: { onClose: () => void }) {
  const [lines, setLines] = useState<readonly IntakeLine[]>([])
  const unknown = useUnknownCodes()
  const unknownCode = unknown.code
  const [message, setMessage] = useState<ScanMessage>()
  /** Codes whose goods are still asked for: the list is not whole before that. */
  const [awaited, setAwaited] = useState(0)
  const { write, isBusy, error } = useWrite({ staysBusy: true, otherwise: 'помилка', reread: rereadStock })
  const warn = (text: string) => setMessage({ tone: 'warning', text: `⚠ ${text}` })
  const untilAnswered = useUntilAnswered(() => warn(CODE_WAITS))
  const reader = useCodeReader({ onCode: handleCode, onProblem: (problem) => warn(CAMERA_PROBLEMS[problem]) })
  const units = lines.reduce((sum, { qty }) => sum + qty, 0)
  const announced = useAnnounced(arrivedLines(lines))

  function addUnit(goods: ScannedGoods, code: string) {
    setLines((known) => withUnit(known, { ...goods, cost: announced.costOf(goods) }, code))
    setMessage({ tone: 'success', text: `✓ +1 · ${goods.name || goods.sku}` })
    navigator.vibrate?.(35)
  }
  /** For somebody who looks at the goods, and not at the screen. */
  function refuseCode(text: string) {
    playErrorBuzz()
    warn(text)
  }
  async function handleCode(code: string, isHeld: boolean) {
    // The list has been sent: a unit added now would look counted, and not be.
    if (isBusy || (isHeld && unknown.isWaiting(code))) return
    setAwaited((count) => count + 1)
    try {
      const goods = await untilAnswered(() => resolveCode(code))
      if (goods.found) return addUnit(goods, code)
      unknown.add(code)
      refuseCode(`Новий код ${code} — привʼяжи до товару`)
    } catch {
      refuseCode('Помилка зчитування')
    } finally {
      setAwaited((count) => count - 1)
    }
  }
  function handleLink(code: string, goods: ScannedGoods) {
    // The units count even when the code is not remembered: its next scan asks again, unless it means other goods.
    const isKnown = lines.some(({ codes }) => codes.includes(code))
    linkCode(code, goods.sku).catch((problem) => isKnown && warn(`Код не привʼязано: ${errorText(problem)}`))
    setLines((known) => relinked(known, code, goods))
    for (let left = unknown.piecesOf(code); left > 0; left--) addUnit(goods, code)
    unknown.drop(code)
  }

  return (
    <Dialog
      icon={ScanBarcode}
      title="Приймання сканером"
      subtitle="Пікай товар → +1 до складу"
      maxWidth={600}
      headerActions={<CameraButton reader={reader} />}
      isBusy={isBusy}
      isDirty={units > 0 || awaited > 0}
      onClose={onClose}
    >
      {(close) => (
        <>
          <div className="lg-body stk-body scan-intake">
            {/* Also while a code is being linked: whoever scans on looks at the goods. */}
            <ScannerField isWaiting={!reader.isOn} onCode={reader.read} />
            <CameraView reader={reader} />
            {message && (
              <p className="scan-message" role="status" data-tone={message.tone}>
                {message.text}
              </p>
            )}
            {unknownCode !== null && (
              <CodeLinkBox
                key={unknownCode}
                code={unknownCode}
                pieces={unknown.piecesOf(unknownCode)}
                onPick={(goods) => handleLink(unknownCode, goods)}
                onSkip={() => {
                  unknown.drop(unknownCode)
                  setMessage(undefined)
                }}
              />
            )}
            {lines.length === 0 && unknownCode === null && (
              <p className="kx-waiting">
                Ще нічого не відскановано.
                <br />
                Пікай товар сканером або через «Камера».
              </p>
            )}
            <ul className="stk-lines" inert={isBusy}>
              {lines.map((line) => (
                <Line
                  key={line.sku}
                  line={line}
                  onDoubt={unknown.doubt}
                  onChange={(next) => setLines(lines.flatMap((one) => (one === line ? (next ?? []) : one)))}
                />
              ))}
            </ul>
            <AnnouncedNote announced={announced} />
            <ErrorNote error={error} />
          </div>
          <DialogFooter>
            <span className="kx-dialog-aside kx-hint">
              Позицій: {lines.length} · всього {units} шт
            </span>
            <Button
              size="lg"
              kind="primary"
              isBusy={isBusy}
              busyLabel="Зберігаю…"
              disabled={units === 0 || awaited > 0 || unknownCode !== null}
              title={unknownCode === null ? undefined : 'Спершу привʼяжіть новий код до товару або пропустіть його'}
              onClick={() => write(() => takeIntoStock(intakeItems(lines, 0), announced).then(close))}
            >
              {`Прийняти ${units} шт`}
            </Button>
          </DialogFooter>
        </>
      )}
    </Dialog>
  )
}

interface LineProps {
  line: IntakeLine
  onDoubt: (code: string) => void
  onChange: (line: IntakeLine | null) => void
}
const Line = ({ line, onDoubt, onChange }: LineProps) => (
  <li className="stk-line" data-wraps>
    <Thumb url={line.image} size={38} />
    <LineText name={line.name}>
      {shownSku(line.sku)}
      <WrongGoods line={line} onDoubt={onDoubt} />
    </LineText>
    {/* biome-ignore lint/a11y/noLabelWithoutControl: the field lies in it */}
    <label className="scan-cost">
      <small>Собівартість, грн</small>
      <FigureInput
        className="kx-input"
        label="Собівартість, грн"
        placeholder="собів ₴"
        value={line.cost}
        onChange={(cost) => onChange({ ...line, cost })}
      />
    </label>
    <IconButton
      icon={Minus}
      title="На 1 менше"
      disabled={line.qty === 0}
      onClick={() => onChange({ ...line, qty: line.qty - 1 })}
    />
    <PiecesInput className="kx-input scan-pieces" value={line.qty} onChange={(qty) => onChange({ ...line, qty })} />
    <IconButton icon={Plus} title="На 1 більше" onClick={() => onChange({ ...line, qty: line.qty + 1 })} />
    <IconButton icon={Trash2} isDanger title="Прибрати рядок" onClick={() => onChange(null)} />
  </li>
)

/** A barcode that was linked to the wrong size would mean it for good. */
function WrongGoods({ line, onDoubt }: Pick<LineProps, 'line' | 'onDoubt'>) {
  const code = linkedCode(line)
  if (!code) return null
  return (
    <>
      {' '}
      <button
        type="button"
        className="stk-quiet"
        data-dotted
        title={`Привʼязати код ${code} до іншого товару`}
        onClick={() => onDoubt(code)}
      >
        не той товар?
      </button>
    </>
  )
}
