import { Minus, Plus } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { CODE_WAITS, useUntilAnswered } from '@/core/api/useUntilAnswered'
import { useWrite } from '@/core/api/useWrite'
import { playErrorBuzz } from '@/core/tones'
import { mayLeave, useOwnPlace } from '@/core/unsaved'
import { AnnouncedNote } from '@/stock/AnnouncedNote'
import { useAnnounced } from '@/stock/announced'
import {
  arrivedLines,
  type IntakeLine,
  intakeItems,
  linkedCode,
  relinked,
  type ScannedGoods,
  withUnit,
} from '@/stock/intake'
import { linkCode, resolveCode, takeIntoStock } from '@/stock/scanData'
import { type MasterStockRecord, shownSku } from '@/stock/stock'
import { useUnknownCodes } from '@/stock/useUnknownCodes'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { PiecesInput } from '@/ui_kit/PiecesInput'
import { GlassButton, PrimaryButton, StateNote } from '../controls'
import { CameraPicture } from '../screen_kit/CameraPicture'
import { FlashLine } from '../screen_kit/FlashLine'
import { BackButton, FullScreen } from '../screen_kit/FullScreen'
import { GoodsSearch } from '../screen_kit/GoodsSearch'
import { Caption, Picture, RemoveButton, StepButton } from '../screen_kit/pieces'
import { useAwaited } from '../screen_kit/useAwaited'
import type { Flash } from '../screen_kit/useFlash'
import { rereadGoods } from '../screen_kit/workData'
import './ScanIntakeSheet.css'

export function ScanIntakeSheet({ onClose, onDone }: { onClose: () => void; onDone?: () => void }) {
  const [lines, setLines] = useState<readonly IntakeLine[]>([])
  const unknown = useUnknownCodes()
  const unknownCode = unknown.code
  const { isAwaiting, awaiting } = useAwaited()
  const [banner, setBanner] = useState<Flash | null>(null)
  const { write, isBusy, error } = useWrite({ staysBusy: true, reread: rereadGoods })
  const total = lines.reduce((sum, { qty }) => sum + qty, 0)
  const announced = useAnnounced(arrivedLines(lines))
  const place = useOwnPlace(total > 0 || isAwaiting)
  const handleClose = () => !isBusy && mayLeave(place) && onClose()
  const untilAnswered = useUntilAnswered(() => setBanner({ isOk: false, text: CODE_WAITS }))
  const addUnit = (goods: ScannedGoods, code: string) =>
    setLines((known) => withUnit(known, { ...goods, cost: announced.costOf(goods) }, code))

  // What is scanned while the list is on its way would be closed with it, uncounted.
  const handleCode = (code: string) => isBusy || unknown.isWaiting(code) || awaiting(take(code))
  async function take(code: string) {
    try {
      const goods = await untilAnswered(() => resolveCode(code))
      setBanner(goods.found ? { isOk: true, text: `✓ +1 · ${goods.name || goods.sku}` } : null)
      if (!goods.found) {
        playErrorBuzz()
        return unknown.add(code)
      }
      addUnit(goods, code)
      navigator.vibrate?.(35)
    } catch {
      setBanner({ isOk: false, text: 'Помилка пошуку коду' })
    }
  }
  async function handleLink(code: string, row: MasterStockRecord) {
    const goods = {
      sku: row.sku,
      name: row.name || row.name_uk,
      image: row.image_url || row.main_image_url,
      cost: row.cost_price,
    }
    setLines((known) => relinked(known, code, goods))
    for (let left = unknown.piecesOf(code); left > 0; left--) addUnit(goods, code)
    unknown.drop(code)
    await linkCode(code, row.sku).catch((problem) =>
      setBanner({ isOk: false, text: `Код не привʼязано: ${errorText(problem)}` }),
    )
  }
  async function accept() {
    await takeIntoStock(intakeItems(lines, undefined), announced)
    onDone?.()
  }
  const setQty = (sku: string, qty: number) =>
    setLines(lines.map((line) => (line.sku === sku ? { ...line, qty } : line)))

  return (
    <FullScreen label="Сканер приймання" onClose={handleClose} isDark className="pw-intake">
      <div className="pw-intake-camera">
        <CameraPicture
          onCode={handleCode}
          pauseMs={350}
          refusedText="Немає доступу до камери — дозволь у Налаштуваннях iOS"
        />
        <BackButton onClick={handleClose} />
        <FlashLine flash={banner} />
      </div>
      <div className="pw-intake-list ph-stack" inert={isBusy}>
        {unknownCode && (
          <section key={unknownCode} className="ph-card ph-stack">
            <b data-ink="amber">
              Код «{unknownCode}» {unknown.piecesOf(unknownCode) > 0 ? 'не знайдено' : 'означає інший товар'}
            </b>
            <p className="ph-hint">Знайди товар і привʼяжи цей штрихкод до нього</p>
            <GoodsSearch onChoose={(row) => handleLink(unknownCode, row)} />
            <GlassButton onClick={() => unknown.drop(unknownCode)}>Пропустити</GlassButton>
          </section>
        )}
        {lines.length === 0 && !unknownCode && <StateNote>Наведи камеру на штрихкод товару</StateNote>}
        {lines.map(({ sku, name, image, qty, ...line }) => (
          <article key={sku} className="ph-row pw-wrapping" aria-label={name}>
            <Picture src={image} />
            <Caption title={name}>
              {shownSku(sku)} <WrongGoods code={linkedCode({ sku, ...line })} onDoubt={unknown.doubt} />
            </Caption>
            <StepButton label="Менше" disabled={qty === 0} onClick={() => setQty(sku, qty - 1)}>
              <Minus size={15} />
            </StepButton>
            <PiecesInput className="ph-input pw-pieces" value={qty} onChange={(pieces) => setQty(sku, pieces)} />
            <StepButton label="Більше" onClick={() => setQty(sku, qty + 1)}>
              <Plus size={15} />
            </StepButton>
            <RemoveButton label="Прибрати" onClick={() => setLines(lines.filter((line) => line.sku !== sku))} />
          </article>
        ))}
        <AnnouncedNote announced={announced} />
      </div>
      {lines.length > 0 && (
        <footer className="pw-screen-foot">
          {error && <ErrorNote>Не вдалось зберегти: {error}</ErrorNote>}
          <PrimaryButton
            disabled={total === 0 || isAwaiting || unknownCode !== null}
            isBusy={isBusy}
            busyLabel="Зберігаю…"
            onClick={() => write(accept, { onDone: onClose })}
          >
            Прийняти {total} шт
          </PrimaryButton>
        </footer>
      )}
    </FullScreen>
  )
}

/** A barcode that was linked to the wrong size would mean it for good. */
const WrongGoods = ({ code, onDoubt }: { code: string | undefined; onDoubt: (code: string) => void }) =>
  code ? (
    <button type="button" className="ph-link" onClick={() => onDoubt(code)}>
      не той товар?
    </button>
  ) : null
