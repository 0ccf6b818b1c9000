/*
 * Lists the shop's own products and opens the sheets that sell them or add a new one. The products
 * are read once here and serve both the list and the order sheet, which looks scanned codes up
 * among them. One state says which sheet is open, and closing a sheet just empties it. The order
 * sheet refreshes the sales itself before it reports back, so nothing is read again here.
 */
import { Zap } from 'lucide-react'
import { useState } from 'react'
import { ownerMarks, priceText, qtyToSell, searchedTexts } from '@/catalogue/manualProduct'
import { showToast } from '@/core/events'
import { dotted } from '@/core/format'
import { useShops } from '@/core/shop'
import { LongList } from '@/ui_kit/LongList'
import { BottomSheet } from '../BottomSheet'
import { GlassButton, OrderPlaceholderIcon, SearchField, StateNote, Waiting } from '../controls'
import { Presence } from '../Presence'
import { currentPermissions } from '../permissions'
import { Caption, Picture, tap } from '../screen_kit/pieces'
import { ManualOrderSheet } from './ManualOrderSheet'
import { NewManualProductSheet } from './NewManualProductSheet'
import { useOwnProducts } from './saleData'

export function ManualCatalogSheet({ onClose }: { onClose: () => void }) {
  // mutate doubles as the retry of the waiting note when the first read has failed.
  const { data, error, mutate } = useOwnProducts()
  // One value for all, so two sheets can't be open together. "instant" and "delivery" open the
  // same ManualOrderSheet and differ only in its instant flag.
  const [opened, setOpened] = useState<'instant' | 'delivery' | 'product' | null>(null)
  // Empty while loading as well; the markup asks for data first, so "no products yet" isn't shown
  // before the answer.
  const products = data?.items ?? []
  // Tells whose goods a row shows, from the products and the shops known to the app.
  const ownerOf = ownerMarks(products, useShops().shops)
  const close = () => setOpened(null)
  /** The catalogue shows no orders: without a word the sale would be typed again. */
  function handleCreated() {
    // Only the order sheet calls this, so whatever isn't "instant" is an order with delivery.
    showToast({ ok: true, title: opened === 'instant' ? 'Продано' : 'Замовлення створено' })
    close()
  }
  return (
    <BottomSheet title="Каталог · ручні продажі" isTall onClose={onClose}>
      <div className="ph-two pw-pinned pw-sale-actions">
        <GlassButton isAccent onClick={tap(() => setOpened('instant'))}>
          <Zap size={15} /> Швидкий продаж
        </GlassButton>
        <GlassButton onClick={tap(() => setOpened('delivery'))}>З доставкою</GlassButton>
        {currentPermissions.can('catalog') && (
          <GlassButton onClick={tap(() => setOpened('product'))}>+ Новий товар</GlassButton>
        )}
      </div>
      <div className="ph-stack">
        {!data && <Waiting error={error} onRetry={mutate} />}
        {data && products.length === 0 && <StateNote>Товарів ще нема — додайте перший</StateNote>}
        <LongList items={products} textsOf={searchedTexts} searchHint="Назва або артикул" Search={SearchField}>
          {(drawn) =>
            drawn.map((product) => (
              <article key={product.id} className="ph-row pw-wrapping" aria-label={product.name_uk}>
                <Picture src={product.image_url} size={40}>
                  <OrderPlaceholderIcon />
                </Picture>
                <Caption title={product.name_uk}>
                  {dotted(product.sku && `Арт. ${product.sku}`, `залишок ${qtyToSell(product)}`, ownerOf(product))}
                </Caption>
                <b className="pw-sum">{priceText(product)}</b>
              </article>
            ))
          }
        </LongList>
      </div>
      <Presence>
        {opened === 'product' ? (
          <NewManualProductSheet onClose={close} onSaved={close} />
        ) : (
          opened && (
            <ManualOrderSheet
              products={products}
              instant={opened === 'instant'}
              onClose={close}
              onCreated={handleCreated}
            />
          )
        )}
      </Presence>
    </BottomSheet>
  )
}
