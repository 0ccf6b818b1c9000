import { Barcode } from 'lucide-react'
import { type ChangeEvent, useEffect, useId, useState } from 'react'
import { at } from '@/core/api/contract'
import { readOnce, sendJson } from '@/core/api/requests'
import { bothEnds } from '@/core/bothEnds'
import type { EventDialogProps } from '@/core/shell'
import { readText, writeText } from '@/core/storage'
import { Button } from '@/ui_kit/Button'
import {
  BARCODE_LABEL_SIZES,
  type BarcodeLabelSize,
  type BarcodePrintMode,
  getBarcodeLabelSize,
  isTooLongFor,
  labelCopies,
  printBarcodeLabels,
} from '@/ui_kit/barcodeLabels'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { labelCode } from './labelCode'
import { articleText, shownSku } from './stock'
import './BarcodePrintDialog.css'

const PRINTERS = [
  ['roll', 'Термопринтер'],
  ['a4', 'Аркуш A4'],
] as const
const SIZES = Object.entries(BARCODE_LABEL_SIZES).map(
  ([key, { label }]) => [key as BarcodeLabelSize, label.replace(' мм', '')] as const,
)

/** The choice outlives the dialog even when nothing was printed. */
let lastMode: BarcodePrintMode | undefined

export default function BarcodePrintDialog({ detail, onClose }: Omit<EventDialogProps<'print-barcode'>, 'shell'>) {
  const sku = detail?.sku
  useEffect(() => {
    if (!sku) onClose()
  }, [sku, onClose])
  return sku ? <LabelDialog sku={sku} name={detail.name ?? ''} onClose={onClose} /> : null
}

interface Props {
  sku: string
  name: string
  onClose: () => void
}

function LabelDialog({ sku, name, onClose }: Props) {
  const id = useId()
  /** Null until somebody types: only then a late answer may still fill it in. */
  const [typed, setTyped] = useState<string | null>(null)
  const [saved, setSaved] = useState('')
  const [mode, setMode] = useState<BarcodePrintMode>(
    () => lastMode ?? (readText('kx_barcode_print_mode') === 'a4' ? 'a4' : 'roll'),
  )
  const [size, setSize] = useState(getBarcodeLabelSize)
  const [copies, setCopies] = useState(1)
  const printName = typed ?? (saved || name)

  useEffect(() => {
    readOnce(at('/api/print-name', { sku })).then(
      (answer) => setSaved(answer?.print_name ?? ''),
      () => {}, // without it the product's own name is printed
    )
  }, [sku])

  function handleMode(next: BarcodePrintMode) {
    lastMode = next
    setMode(next)
  }

  function handleCopies({ target }: ChangeEvent<HTMLInputElement>) {
    const count = Number.parseInt(target.value, 10)
    setCopies(labelCopies(count))
    // The field never stays empty; selected, its "1" gives way to the next digit.
    if (Number.isNaN(count)) requestAnimationFrame(() => target.select())
  }

  function print() {
    // The printer reads the size from there.
    writeText('kx_barcode_label_size', size)
    writeText('kx_barcode_print_mode', mode)
    const text = printName.trim()
    const kept = text === name.trim() ? '' : text
    if (kept !== saved) sendJson('PUT', '/api/print-name', { sku, print_name: kept }).catch(() => {})
    printBarcodeLabels(sku, text || name, { copies, mode, code: labelCode(sku) })
  }

  return (
    <Dialog
      icon={Barcode}
      title="Друк штрих-коду"
      subtitle={name ? `${bothEnds(name, 40)} · ${shownSku(sku)}` : articleText(sku)}
      maxWidth={360}
      onClose={onClose}
    >
      {(close) => (
        <>
          <div className="lg-body kx-bc-form">
            <div>
              <label className="lg-label lg-label--soft" htmlFor={`${id}-name`}>
                Назва для друку
              </label>
              <textarea
                id={`${id}-name`}
                className="lg-input"
                rows={3}
                value={printName}
                onChange={(event) => setTyped(event.target.value)}
              />
              <p>
                Скоротіть, якщо назва довга. Запамʼятаємо для цього артикула — лише в Kordyx, на Prom і Розетку не йде.
              </p>
            </div>
            <div>
              <span className="lg-label lg-label--soft">Принтер</span>
              <GlassSeg options={PRINTERS} value={mode} onChange={handleMode} ariaLabel="Принтер" />
              <p>
                {mode === 'a4'
                  ? 'Наклейки обраного розміру розкладуться сіткою на A4 — для самоклейного паперу або звичайного принтера.'
                  : 'Кожна наклейка — окрема сторінка рівно під розмір рулону.'}
              </p>
            </div>
            <div className="kx-bc-sizes">
              <span className="lg-label lg-label--soft">Розмір наклейки, мм</span>
              <GlassSeg options={SIZES} value={size} onChange={setSize} size="sm" ariaLabel="Розмір наклейки, мм" />
              {isTooLongFor(sku, size) && size !== '58x40' && <p>Артикул довгий: візьміть наклейку 58×40.</p>}
              {mode === 'roll' && (
                <p>
                  У вікні друку: <b>Розмір паперу</b> — як у наклейки, <b>Поля</b> — «Немає», <b>Масштаб</b> — 100%,
                  галочку <b>«Колонтитули»</b> зняти. Тоді код на всю наклейку, без дати й «about:blank».
                </p>
              )}
            </div>
            <div>
              <label className="lg-label lg-label--soft" htmlFor={`${id}-copies`}>
                Кількість наклейок
              </label>
              <input
                id={`${id}-copies`}
                className="lg-input"
                type="number"
                inputMode="numeric"
                min={1}
                max={200}
                value={copies}
                onChange={handleCopies}
              />
            </div>
          </div>
          <DialogFooter>
            <Button size="lg" onClick={close}>
              Скасувати
            </Button>
            <Button
              size="lg"
              kind="primary"
              onClick={() => {
                print()
                close()
              }}
            >
              Друкувати
            </Button>
          </DialogFooter>
        </>
      )}
    </Dialog>
  )
}
