import { Store } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { type KordyxEvents, useKordyxEvent } from '@/core/events'
import { pickLang } from '@/core/lang'
import { LazyDialog } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { type ShopRecord, useShops } from '@/core/shop'
import { useStockMode } from '@/core/stockMode'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { useClosing } from '@/ui_kit/useClosing'
import { ShopEditor } from './editor/ShopEditor'
import { askedShop, forgetAskedShop } from './openShops'
import { ShopList } from './ShopList'

const stockModeDialog = loadable(() => import('@/stock/StockModeDialog'))

interface Props {
  onClose: () => void
  /** Part of the settings page instead of a page over everything. */
  embedded?: boolean
  /** Opens the editor of this shop at once. */
  openTarget?: KordyxEvents['open-shops']
}

export function ShopsScreen({ onClose, embedded = false, openTarget }: Props) {
  const { shops, error, mutate } = useShops()
  const [asked] = useState(askedShop)
  // Only once it stands on the page: a drawing that waits for its bundles is begun anew.
  useEffect(forgetAskedShop, [])
  const wanted = openTarget ?? asked
  /** The editor's shop: null a new one, undefined no editor. */
  const [edited, setEdited] = useState<ShopRecord | null | undefined>(asked === null ? null : undefined)
  const { isOpen, close } = useClosing(onClose)
  /** Only the owner decides how stock is kept; a member adds a shop without being asked. */
  const { canChange } = useStockMode()
  const [isChoosingStock, setChoosingStock] = useState(false)
  const [isTargetTaken, setTargetTaken] = useState(!wanted?.shopId)

  const target = isTargetTaken ? undefined : shops?.find((shop) => shop.id === Number(wanted?.shopId))
  if (target) {
    setTargetTaken(true)
    setEdited(target)
  }

  const leaveEditor = () => setEdited(undefined)
  const latestClose = useRef(close)
  latestClose.current = close
  // An order that somebody opens from here must not lie beneath; an editor with unsaved text goes first.
  const isErrand = Boolean(openTarget?.isErrand) && isTargetTaken
  const [isAway, setAway] = useState(false)
  const isLeaving = isErrand || isAway
  useKordyxEvent('open-order', () => setAway(!embedded))
  useEffect(() => {
    if (isLeaving && edited === undefined) latestClose.current()
  }, [isLeaving, edited])
  // The list is read anew after each change: the editor follows it.
  const shop = edited && (shops?.find((one) => one.id === edited.id) ?? edited)
  const editor = shop !== undefined && (
    <ShopEditor
      shop={shop}
      embedded={embedded}
      onClose={leaveEditor}
      onSuccess={leaveEditor}
      onCreated={setEdited}
      focus={shop && shop.id === Number(wanted?.shopId) ? wanted?.focus : null}
      isErrand={wanted?.isErrand}
    />
  )
  const list = (
    <>
      <ShopList
        shops={shops}
        error={error}
        onRetry={() => mutate()}
        onEdit={setEdited}
        onAdd={() => (canChange ? setChoosingStock(true) : setEdited(null))}
      />
      <LazyDialog
        part={stockModeDialog}
        open={isChoosingStock}
        nextLabel="Далі — підключити ФОП"
        onClose={() => setChoosingStock(false)}
        onDone={() => {
          setChoosingStock(false)
          setEdited(null)
        }}
      />
    </>
  )

  if (embedded) return editor || <div className="shops-screen">{list}</div>
  return (
    <>
      <LiquidGlassModal open={isOpen} onClose={close} hidden={Boolean(editor) || isErrand} fullscreen zIndex={1100}>
        <LGHeader
          icon={Store}
          title={pickLang('Магазини', 'Stores')}
          subtitle={pickLang(
            'Налаштування ФОП, API ключів і Telegram сповіщень',
            'Business settings, API keys and Telegram notifications',
          )}
          onClose={close}
        />
        <div className="shops-scroll">
          <div className="shops-screen" data-page>
            {list}
          </div>
        </div>
      </LiquidGlassModal>
      {editor}
    </>
  )
}
