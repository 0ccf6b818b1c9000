/*
 * Finds goods for a sale and hands them to the order sheet, which owns both the lines and the
 * searched text. There are two ways in: a typed search, where a suggestion is picked, given a
 * price and a quantity and then added, and the camera, where a code that fits one option adds it
 * at once. Both change the lines through onLines. A scan that is still being looked up is reported
 * through onAwaiting, so that the sheet can hold the sale back until it has settled.
 */
import { ScanLine } from 'lucide-react'
import { useState } from 'react'
import { type ManualOrderLine, type Offer, type OrderItemOption, withScanned } from '@/catalogue/manualOrder'
import { type ManualProductRecord, ownerMarks } from '@/catalogue/manualProduct'
import { NO_SUCH_GOODS, useItemSuggestions } from '@/catalogue/useItemSuggestions'
import { usePickedItem } from '@/catalogue/usePickedItem'
import { errorText } from '@/core/api/failures'
import { CODE_WAITS, useUntilAnswered } from '@/core/api/useUntilAnswered'
import { useShops } from '@/core/shop'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { isUnreadable } from '@/ui_kit/NumberFields'
import { GlassButton } from '../controls'
import { haptic } from '../native'
import { SmallButton, TextInput, tap } from '../screen_kit/pieces'
import type { Flash } from '../screen_kit/useFlash'
import { closeKeyboard } from '../useKeyboardHeight'
import { BarcodeScanner } from './BarcodeScanner'
import { readScanned } from './saleData'

/**
 * Kept outside the component, so the search gets the same object at every render.
 */
const LIMITS = { ofCatalogue: 50, inAll: 60 }

interface Props {
  products: readonly ManualProductRecord[]
  offer: Offer
  /** Who sells. */
  shopId: number | undefined
  /** What is searched or picked, and not added yet. */
  text: string
  onText: (text: string) => void
  /**
   * Takes a change, not a finished list: a scan may be answered after other lines were added or
   * removed, and has to work on the lines of that moment.
   */
  onLines: (change: (lines: ManualOrderLine[]) => ManualOrderLine[]) => void
  /** Gets what brings a line by and by. */
  onAwaiting: (work: Promise<unknown>) => void
  /** The sale is on its way: a line would come too late for it. */
  isClosed: boolean
}

/** Adds lines to a sale: by name or article, or with the camera. */
export function GoodsPicker({ products, offer, shopId, text, onText, onLines, onAwaiting, isClosed }: Props) {
  const onAdd = (line: ManualOrderLine) => onLines((lines) => [...lines, line])
  const picked = usePickedItem({ shopId, offer, onText, onAdd })
  const { chosen, price, qty, qtyProblem } = picked
  const [isListOpen, setListOpen] = useState(false)
  const [isScanning, setScanning] = useState(false)
  const [flash, setFlash] = useState<Flash | null>(null)
  // Here, since a code goes on waiting for the network after the camera is closed.
  const untilAnswered = useUntilAnswered(() => setFlash({ isOk: false, text: CODE_WAITS }))
  const { suggestions: offered, isNothingFound } = useItemSuggestions(offer, text, shopId, LIMITS)
  const ownerOf = ownerMarks(offered, useShops().shops)

  // Typing gives up the earlier pick, so the price and quantity of one product can't be added
  // under the text of another.
  function handleText(typed: string) {
    onText(typed)
    picked.forget()
    setListOpen(true)
  }
  // The list closes only here, on leaving the fieldset or after a scan's own pick by hand; the
  // chosen option stays in picked until it is added or typed over.
  function choose(option: OrderItemOption) {
    picked.choose(option)
    setListOpen(false)
  }
  // Failures are caught inside and shown as a flash, so the promise that onAwaiting gets settles
  // normally even when the network fails.
  async function take(code: string) {
    try {
      // The code is looked up among the products of the selling shop, or of all of them while
      // shopId is undefined, so more than one option may come back.
      const [option, ...others] = await untilAnswered(() => readScanned(code, products, shopId))
      if (!option) return
      // Several ФОПи hold this code, and guessing would sell the wrong one's goods. The article
      // goes into the search field instead, or the name where there is none, which opens the list
      // to choose from.
      if (others.length > 0) {
        handleText(option.sku ?? option.label)
        return setFlash({ isOk: false, text: `«${option.label}» є в кількох ФОПів — оберіть зі списку` })
      }
      // withScanned gets the lines as they are when the answer arrives, so two quick scans both
      // count.
      onLines((lines) => withScanned(lines, option))
      haptic()
      setFlash({ isOk: true, text: `+1 · ${option.label}` })
    } catch (problem) {
      setFlash({ isOk: false, text: errorText(problem) })
    }
  }
  // Clears the last message both ways. A code that is still waiting may set a new one after the
  // camera is closed.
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
            // If this takes the focus away, the fieldset's onBlur asks for the list to close. The
            // call below has to come second, since the last value set wins.
            closeKeyboard(event)
            // The list that it covered stays.
            setListOpen(isListOpen)
          }}
          // Whoever comes back has picked the wrong goods: what he types takes the place of their name.
          onClick={({ currentTarget }) => chosen && currentTarget.select()}
        />
        {isNothingFound && !chosen && (
          <p className="ph-caption" role="status">
            {NO_SUCH_GOODS}
          </p>
        )}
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
                <span>{option.label}</span>
                <small>
                  {option.sku && `${option.sku} · `}
                  {option.qtyAvail == null ? 'під замовлення' : `залишок ${option.qtyAvail}`}
                  {ownerOf(option) && ` · ${ownerOf(option)}`}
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
          onChange={picked.setPrice}
        />
        <TextInput
          placeholder="К-сть"
          inputMode="decimal"
          aria-invalid={qtyProblem !== null}
          value={qty}
          onChange={picked.setQty}
        />
        <GlassButton isAccent disabled={!picked.canAdd} onClick={tap(picked.add)}>
          Додати
        </GlassButton>
      </div>
      <ErrorNote isStill error={qtyProblem} />
    </section>
  )
}
