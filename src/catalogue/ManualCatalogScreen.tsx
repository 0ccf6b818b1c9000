/*
 * Shows the seller's own products as a grid and mounts up to three overlays above it: the product
 * editor, the Telegram dialog and the order dialog. Each overlay exists only while its piece of
 * state is set, so closing one throws away what it held. The grid and both add buttons go through
 * `edit`, where a record without an id means a product still to be created. The editor reports
 * back through `handleSaved` or `publish`, and both of them close it.
 */
import { Package, Plus } from 'lucide-react'
import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useShops } from '@/core/shop'
import { tapFeedback } from '@/core/sound'
import { tellIfHidden } from '@/core/tellIfHidden'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { Loaded } from '@/ui_kit/Loaded'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import { hasListedProducts, useManualProducts } from './catalogueData'
import { type ManualProductRecord, ownerMarks } from './manualProduct'
import { ManualProductEditor } from './own/ManualProductEditor'
import { ProductGrid } from './own/ProductGrid'
import { PublishToTelegramDialog } from './own/PublishToTelegramDialog'
import { StorefrontSettingsPanel } from './settings/StorefrontSettingsPanel'
import './own/own.css'

/**
 * The dynamic import keeps the order dialog's module apart from this screen's; LazyPart is mounted
 * with it only once `isOrdering` is true.
 */
const newOrderDialog = loadable(() => import('./NewManualOrderDialog'))

/** The goods that the seller sells outside the marketplaces. */
export default function ManualCatalogScreen() {
  const products = useManualProducts()
  // `useShops` sits inside an argument but still runs on every render, so the order of hooks
  // holds. Until the products are read, an empty list takes their place.
  const ownerOf = ownerMarks(products.data?.items ?? [], useShops().shops)
  const isPhone = useIsMobile()
  // Null means closed. An empty object is truthy, so the very first new product opens the editor
  // although nothing is filled in yet.
  const [edited, setEdited] = useState<Partial<ManualProductRecord> | null>(null)
  /** Whoever enters one product after another does so for one ФОП, and it can't be changed later. */
  const [newProduct, setNewProduct] = useState<Partial<ManualProductRecord>>({})
  const [published, setPublished] = useState<ManualProductRecord | null>(null)
  const [isOrdering, setOrdering] = useState(false)

  function edit(product: Partial<ManualProductRecord>) {
    tapFeedback()
    setEdited(product)
  }
  // Only a product without an id changes the next draft: after one is added for shop 7,
  // `newProduct` is { shop_id: 7 } and the add button opens the editor with that shop. Saving an
  // existing product leaves the draft alone. The visibility message isn't awaited, so the editor
  // closes at once.
  function handleSaved(shop_id: number) {
    if (edited?.id === undefined) {
      setNewProduct({ shop_id })
      void tellIfHidden('Товар додано', shop_id, () => hasListedProducts(shop_id))
    }
    setEdited(null)
  }
  function startOrder() {
    tapFeedback()
    setOrdering(true)
  }
  // The editor is cleared before the Telegram dialog is set, so the two don't stand on the screen
  // together.
  function publish(product: ManualProductRecord) {
    setEdited(null)
    setPublished(product)
  }

  return (
    <Screen>
      <ScreenHeader title="Каталог" subtitle="Ручні товари — для продажу через Instagram, Telegram або свій сайт">
        <div className="own-actions">
          <Button icon={Plus} onClick={startOrder}>
            {isPhone ? 'Замовлення' : 'Додати замовлення'}
          </Button>
          <Button icon={Plus} kind="primary" onClick={() => edit(newProduct)}>
            {isPhone ? 'Товар' : 'Додати товар'}
          </Button>
        </div>
      </ScreenHeader>
      <StorefrontSettingsPanel />
      <Loaded
        read={products}
        isEmpty={({ items }) => items.length === 0}
        empty={
          <EmptyState
            icon={Package}
            title="Поки немає товарів"
            text="Додайте перший товар вручну — фото, назва, ціна, залишок."
          >
            <Button icon={Plus} kind="primary" onClick={() => edit(newProduct)}>
              Додати товар
            </Button>
          </EmptyState>
        }
      >
        {({ items }) => <ProductGrid products={items} ownerOf={ownerOf} onOpen={edit} />}
      </Loaded>

      {edited && (
        <ManualProductEditor
          product={edited}
          owner={edited.id === undefined ? undefined : ownerOf(edited)}
          onClose={() => setEdited(null)}
          onSaved={handleSaved}
          onPublish={publish}
        />
      )}
      {published && <PublishToTelegramDialog product={published} onClose={() => setPublished(null)} />}
      {isOrdering && (
        <LazyPart
          part={newOrderDialog}
          products={products.data?.items ?? []}
          onClose={() => setOrdering(false)}
          onCreated={() => setOrdering(false)}
        />
      )}
    </Screen>
  )
}
