import { type ShopEditorFocus, sendEvent } from '@/core/events'
import { canDo } from '@/core/rights'
import { startingShop, useShops } from '@/core/shop'

interface Props {
  focus: ShopEditorFocus
  /** By default the one that is on screen. */
  shopId?: number
  children: string
}
/** The way to what a ФОП lacks: its card opens over the page, and closing it leads back. */
export function ShopCardLink({ focus, shopId, children }: Props) {
  const { shops = [] } = useShops()
  if (!canDo('settings'))
    return (
      <>
        <b>{children}</b>, це робить власник або той, кому він дозволив
      </>
    )
  const id = shopId ?? startingShop(shops)?.id
  const handlePress = () =>
    sendEvent('open-shops', id === undefined ? undefined : { shopId: id, focus, isErrand: true })
  return (
    <button type="button" className="kx-op-link" onClick={handlePress}>
      {children}
    </button>
  )
}
