/*
 * Shows which shop the screens are narrowed to and offers a menu with the others and with all of
 * them together. The choice is kept outside React, under an empty id when it means all shops.
 * Picking one stores it and leaves the page, so the component reads the id once when it mounts and
 * has no setter for it.
 */
import { Check, ChevronDown, Store } from 'lucide-react'
import { useRef, useState } from 'react'
import { getActiveShopId, storeActiveShop } from '@/core/api/browserSession'
import { leavePage } from '@/core/leavePage'
import { useShops } from '@/core/shop'
import { shortFop } from '@/core/shopNames'
import { mayReload } from '@/core/unsaved'
import { useLastKnown } from '@/core/useLastKnown'
import { Popover } from '@/ui_kit/Popover'

/** All shops together, or one of them: every screen reads its data anew after the reload. */
function chooseShop(id: string) {
  // Asked before storing: after a refusal the stored shop must still be the one on the screen.
  if (!mayReload()) return
  storeActiveShop(id)
  leavePage()
}

export function ShopSwitcher() {
  const { shops } = useShops()
  // The count can be known before the list is: the button is then drawn disabled until `shops`
  // arrives.
  const count = Number(useLastKnown('shops', shops?.length))
  const [chosen] = useState(getActiveShopId)
  const [isOpen, setOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  if (count < 2) return null

  const all = `Усі ФОПи разом (${count})`
  // The stored id is a string, so the shop's id is made one for the comparison. While no shop
  // matches, the fallback name is used.
  const name = shortFop(shops?.find((shop) => String(shop.id) === chosen)?.name ?? 'ФОП')
  const row = (id: string, label: string) => (
    <button
      key={id}
      type="button"
      role="menuitemradio"
      aria-checked={id === chosen}
      className="kx-menu-item"
      onClick={() => {
        setOpen(false)
        // Picking the shop that is already chosen closes the menu without a reload.
        if (id !== chosen) chooseShop(id)
      }}
    >
      <span>{label}</span>
      {id === chosen && <Check size={14} />}
    </button>
  )
  return (
    <>
      <button
        ref={button}
        type="button"
        className="shop-switch"
        title={chosen ? name : all}
        disabled={!shops}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <Store size={14} />
        <span>{chosen ? name : `ФОПи · ${count}`}</span>
        <ChevronDown size={12} />
      </button>
      {isOpen && (
        <Popover
          anchor={button}
          align="end"
          maxHeight={360}
          role="menu"
          label="ФОПи"
          className="kx-menu shop-menu"
          onClose={() => setOpen(false)}
        >
          {row('', all)}
          <hr className="kx-menu-line" />
          {shops?.map((shop) => row(String(shop.id), shortFop(shop.name)))}
        </Popover>
      )}
    </>
  )
}

/** For a navigation without room for it: whoever sees one shop alone has to know that, and to get back. */
export const ChosenShop = () => getActiveShopId() !== '' && <ShopSwitcher />
