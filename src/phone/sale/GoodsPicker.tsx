import { ScanLine } from 'lucide-react'
import { useState } from 'react'
import {
  catalogueOptions,
  type ManualOrderLine,
  type OrderItemOption,
  orderLine,
  suggestItems,
} from '@/catalogue/manualOrder'
import type { ManualProductRecord } from '@/catalogue/manualProduct'
import { errorText } from '@/core/api/failures'
import { CODE_WAITS, useUntilAnswered } from '@/core/api/useUntilAnswered'
import { decimalComma } from '@/core/format'
import { isUnreadable } from '@/ui_kit/NumberFields'
import { GlassButton } from '../controls'
import { haptic } from '../native'
import { SmallButton, TextInput, tap } from '../screen_kit/pieces'
import type { Flash } from '../screen_kit/useFlash'
import { closeKeyboard } from '../useKeyboardHeight'
import { BarcodeScanner } from './BarcodeScanner'
import { readScanned, useStockChoices } from './saleData'

const LIMITS = { ofCatalogue: 50, inAll: 60 }

interface Props {
  products: readonly ManualProductRecord[]
  /** Who sells them. */
  shopId: number | undefined
  /** What is searched or picked, and not added yet. */
  text: string
  onText: (text: string) => void
  onLines: (change: (lines: ManualOrderLine[]) => ManualOrderLine[]) => void
  /** Gets what brings a line by and by. */
  onAwaiting: (work: Promise<unknown>) => void
  /** The sale is on its way: a line would come too late for it. */
  isClosed: boolean
}

/** Adds lines to a sale: by name or article, or with the camera. */
export function GoodsPicker({ products, shopId, text, onText, onLines, onAwaiting, isClosed }: Props) {
  const [chosen, setChosen] = useState<OrderItemOption | null>(null)
  const [isListOpen, setListOpen] = useState(false)
  const [price, setPrice] = useState('')
  const [qty, setQty] = useState('1')
  const [isScanning, setScanning] = useState(false)
  const [flash, setFlash] = useState<Flash | null>(null)
  // Here, since a code goes on waiting for the network after the camera is closed.
  const untilAnswered = useUntilAnswered(() => setFlash({ isOk: false, text: CODE_WAITS }))
  const catalogue = catalogueOptions(products, {})
  const offered = suggestItems(text, catalogue, useStockChoices(chosen ? null : text.trim(), shopId), LIMITS)

  function handleText(typed: string) {
    onText(typed)
    setChosen(null)
    setListOpen(true)
  }
  function choose(option: OrderItemOption) {
    // The same goods picked once more keep the price that was typed for them.
    if (option.key !== chosen?.key) setPrice(decimalComma(option.catalogPrice))
    setChosen(option)
    onText(option.label)
    setListOpen(false)
  }
  function add() {
    if (chosen) onLines((lines) => [...lines, orderLine(chosen, price, qty)])
    setChosen(null)
    onText('')
    setPrice('')
    setQty('1')
  }
  async function take(code: string) {
    try {
      const option = await untilAnswered(() => readScanned(code, catalogue))
      onLines((lines) => withScanned(lines, option))
      haptic()
      setFlash({ isOk: true, text: `+1 · ${option.label}` })
    } catch (problem) {
      setFlash({ isOk: false, text: errorText(problem) })
    }
  }
  function toggleScanner() {
    setScanning(!isScanning)
    setFlash(null)
  }

  return (
    <section className="ph-stack">
      <div className="pw-line">
        <h3 className="ph-label ph-grow">Додати товар</h3>
        {products.length > 0 && (
          <SmallButton isAccent={isScanning} onClick={tap(toggleScanner)}>
            <ScanLine size={15} /> {isScanning ? 'Закрити сканер' : 'Сканувати'}
          </SmallButton>
        )}
      </div>
      {isScanning && <BarcodeScanner onCode={(code) => isClosed || onAwaiting(take(code))} />}
      {flash && (
        <p className="pw-flash" data-ink={flash.isOk ? 'green' : 'amber'} role="status">
          {flash.text}
        </p>
      )}
      <fieldset
        className="ph-stack"
        onBlur={({ currentTarget, relatedTarget }) => currentTarget.contains(relatedTarget) || setListOpen(false)}
      >
        <TextInput
          placeholder="Назва або артикул товару"
          value={text}
          onChange={handleText}
          onFocus={() => setListOpen(true)}
          onKeyDown={(event) => {
            closeKeyboard(event)
            // The list that it covered stays.
            setListOpen(isListOpen)
          }}
          // Whoever comes back has picked the wrong goods: what he types takes the place of their name.
          onClick={({ currentTarget }) => chosen && currentTarget.select()}
        />
        {isListOpen && offered.length > 0 && (
          <div className="pw-options">
            {offered.map((option) => (
              // Safari gives a pressed button no focus: the field would lose it, and the list go before the click.
              <button
                key={option.key}
                type="button"
                onMouseDown={(event) => event.preventDefault()}
                onClick={() => choose(option)}
              >
                <span className="pw-two-lines">{option.label}</span>
                <small>
                  {option.sku && `${option.sku} · `}
                  {option.qtyAvail == null ? 'під замовлення' : `залишок ${option.qtyAvail}`}
                </small>
              </button>
            ))}
          </div>
        )}
      </fieldset>
      <div className="pw-three">
        <TextInput
          placeholder="Ціна"
          inputMode="decimal"
          aria-invalid={isUnreadable(price)}
          value={price}
          onChange={setPrice}
        />
        <TextInput placeholder="К-сть" inputMode="numeric" value={qty} onChange={setQty} />
        <GlassButton isAccent disabled={!chosen || isUnreadable(price)} onClick={tap(add)}>
          Додати
        </GlassButton>
      </div>
    </section>
  )
}

function withScanned(lines: ManualOrderLine[], option: OrderItemOption): ManualOrderLine[] {
  const same = lines.find(
    ({ product_id, variation_sku }) => product_id === option.product_id && variation_sku === option.variation_sku,
  )
  if (!same) return [...lines, orderLine(option, String(option.catalogPrice), '1')]
  return lines.map((line) => (line === same ? { ...line, qty: line.qty + 1 } : line))
}
