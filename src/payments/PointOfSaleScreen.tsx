import { useRef, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { shortFop } from '@/core/shopNames'
import { useStockPlaces } from '@/core/stockPlaces'
import { useDebounced } from '@/core/useDebounced'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { openRequisites } from '@/shops/openShops'
import type { SellableItem } from '@/stock/stock'
import { Note } from '@/ui_kit/Note'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import { SettingsLink } from '@/ui_kit/SettingsLink'
import { isReceiverComplete, receiverOf } from './paymentLink'
import { GoodsGrid } from './pos/GoodsGrid'
import { GoodsSearch } from './pos/GoodsSearch'
import { ReceiptPanel } from './pos/ReceiptPanel'
import { useCodeSearch } from './pos/useCodeSearch'
import { useNextSale } from './pos/useNextSale'
import { useSelling } from './pos/useSelling'
import './pos/pos.css'

export default function PointOfSaleScreen() {
  const searchField = useRef<HTMLInputElement>(null)
  const [search, setSearch] = useState('')
  const query = useDebounced(search.trim(), 220)
  /** Has the screen's one line of errors. */
  const writing = useWrite()
  const { places } = useStockPlaces()
  const next = useNextSale()
  const { shops, shop } = next
  const codes = useCodeSearch(shop?.id, writing.setError)
  const selling = useSelling(next, codes, writing, () => {
    // The keyboard would cover the change. A scanner's keys find the field by themselves.
    if (NO_AUTO_KEYBOARD) return
    searchField.current?.focus({ preventScroll: true })
    searchField.current?.scrollIntoView({ block: 'nearest' })
  })

  function addToCart(item: SellableItem) {
    selling.hideResult()
    writing.setError(null)
    next.addToCart(item)
  }

  function handlePick(item: SellableItem) {
    addToCart(item)
    codes.settleUnknown()
    const field = searchField.current
    // The next code then takes the place of the name by which these goods were found. Safari would also give the field
    // the focus, and a phone its keyboard.
    if (field === document.activeElement) field?.select()
  }
  return (
    <Screen>
      <ScreenHeader title="Каса" subtitle={`Продаж у точці: залишок спишеться одразу на ${places}`}>
        {shops.length > 1 && (
          <select
            className="lg-input pos-shop"
            aria-label="ФОП продажу"
            title="ФОП, на який проводиться продаж (і чек)"
            value={shop?.id}
            onChange={({ target }) => {
              next.fill({ shopId: Number(target.value) })
              // A code scanned next would be lost in the list. By keyboard each arrow is a choice already.
              if (!target.matches(':focus-visible')) target.blur()
            }}
          >
            {shops.map(({ id, name, has_fiscal }) => (
              <option key={id} value={id}>
                {shortFop(name) || `ФОП #${id}`}
                {has_fiscal && ' · каса'}
              </option>
            ))}
          </select>
        )}
      </ScreenHeader>
      {shop && !isReceiverComplete(receiverOf(shop)) && (
        <Note tone="warning">
          Для оплати переказом за QR заповніть реквізити ФОП «{shop.name || `#${shop.id}`}» — назву, ЄДРПОУ/РНОКПП та
          IBAN.{' '}
          <SettingsLink onClick={() => openRequisites(shop.id)}>
            Налаштування → ФОПи → «Реквізити для оплати»
          </SettingsLink>
        </Note>
      )}
      <div className="pos-desk">
        <GoodsSearch
          field={searchField}
          text={search}
          onText={setSearch}
          find={codes.find}
          onFound={addToCart}
          onProblem={writing.setError}
        />
        <ReceiptPanel next={next} selling={selling} writing={writing} />
        <GoodsGrid query={query} shopId={shop?.id} cart={next.cart} onPick={handlePick} />
      </div>
    </Screen>
  )
}
