/*
 * Opens a seller's shop by its slug and takes the buyer from choosing goods to an accepted order.
 * The page shows one of three things: a notice while there is no data, the shop itself, or the
 * thanks after an order. `Shop` owns the cart and is unmounted once an order is accepted, so
 * ordering again starts with an empty cart. A payment page remembered for this slug in the session
 * brings the buyer straight back to the thanks.
 */
import { Check } from 'lucide-react'
import { type ReactNode, useEffect, useInsertionEffect, useState } from 'react'
import type { ApiError } from '@/core/api/failures'
import { readProblemText } from '@/core/api/readProblemText'
import { useOutage } from '@/core/api/useOutage'
import { safeHref } from '@/core/safeLink'
import { readSession, removeSession } from '@/core/storage'
import { themeClass } from '@/core/theme'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { injectFirstCss } from '@/ui_kit/firstCss'
import { LongList } from '@/ui_kit/LongList'
import type { PublicStorefront, StorefrontItem } from './storefront'
import { Checkout } from './storefront/Checkout'
import { type Cart, lineQty, withLineQty, withoutSoldOut } from './storefront/cart'
import { StorefrontProductCard } from './storefront/StorefrontProductCard'
import { useStorefront } from './storefront/storefrontData'
import { useSystemDark } from './storefront/useSystemDark'
import './storefront/storefront.css'

/** A seller's public shop. */
export default function StorefrontPage({ slug }: { slug: string }) {
  // An insertion effect runs before layout effects, so the styles are in place before anything
  // measures the page. The empty list makes it run once per mount.
  useInsertionEffect(injectFirstCss, [])
  useOutage()
  const { data, error, isValidating, mutate } = useStorefront(slug)
  // Whoever comes back from the page that takes his card would order a second time in an empty shop.
  const payPage = safeHref(readSession(`kx_shop_pay:${slug}`))
  // Only the first render decides whether the page opens on the thanks. `payPage` itself is read
  // again on each render, so an address stored later is picked up by the next one.
  const [isAccepted, setAccepted] = useState(payPage !== undefined)
  const isSystemDark = useSystemDark()
  const theme = data?.theme ?? 'auto'
  // The seller's explicit theme beats the device: "light" stays light on a dark system. Until the
  // data arrives the theme counts as "auto", so the loading notice follows the system.
  const isDark = theme === 'dark' || (theme === 'auto' && isSystemDark)

  const shopName = data?.shop_name
  // A missing or empty name leaves the document's title as it was.
  useEffect(() => {
    if (shopName) document.title = shopName
  }, [shopName])

  // The stored address has to go as well as the flag; otherwise reloading the page would bring
  // back the thanks instead of the shop.
  function handleAnother() {
    removeSession(`kx_shop_pay:${slug}`)
    setAccepted(false)
  }

  return (
    <div className={themeClass(isDark ? 'dark' : 'light')}>
      {!data && (
        <Notice>
          {error && !isValidating ? <Unopened problem={error} onRetry={() => mutate()} /> : <p>Завантаження…</p>}
        </Notice>
      )}
      {data && !isAccepted && <Shop slug={slug} shop={data} reread={mutate} onAccepted={() => setAccepted(true)} />}
      {data && isAccepted && (
        <Notice>
          <span className="sf-accepted">
            <Check size={30} strokeWidth={2.4} />
          </span>
          <h1>Замовлення прийнято!</h1>
          <p>Продавець зв'яжеться з вами найближчим часом.</p>
          {payPage && (
            <>
              <ButtonLink size="lg" kind="primary" href={payPage}>
                Сторінка оплати
              </ButtonLink>
              <Button size="lg" onClick={handleAnother}>
                Замовити ще
              </Button>
            </>
          )}
        </Notice>
      )}
    </div>
  )
}

const Notice = ({ children }: { children: ReactNode }) => (
  <main className="sf-notice" aria-live="polite">
    {children}
  </main>
)

/** Whatever the server calls an address that nobody holds, or holds no longer. */
const NOT_HELD = [400, 403, 404, 410]

/** A buyer whose connection has dropped must not conclude that the shop is gone. */
function Unopened({ problem, onRetry }: { problem: ApiError; onRetry: () => void }) {
  // These statuses offer no retry, since the address itself leads nowhere. Any other problem, such
  // as a 500, shows its text and a button to try again.
  if (NOT_HELD.includes(problem.status)) return <h1>Вітрину не знайдено</h1>
  return (
    <>
      <h1>Не вдалося відкрити вітрину</h1>
      <p>{readProblemText(problem)}</p>
      <Button size="lg" onClick={onRetry}>
        Спробувати ще раз
      </Button>
    </>
  )
}

/**
 * All three names are searched, so a buyer finds a product by either language whichever name the
 * card shows.
 */
const searchedTexts = ({ name_uk, name_ru, name }: StorefrontItem) => [name_uk, name_ru, name]

interface ShopProps {
  slug: string
  shop: PublicStorefront
  /**
   * May resolve to undefined, so callers have to check the result before using it.
   */
  reread: () => Promise<PublicStorefront | undefined>
  onAccepted: () => void
}
/**
 * Draws the goods and the checkout around one cart. The cards don't keep quantities themselves:
 * they read them from the cart and report changes back. A cart with lines also sets `isHeld` on
 * the list.
 */
function Shop({ slug, shop, reread, onAccepted }: ShopProps) {
  const [cart, setCart] = useState<Cart>([])
  const items = shop.items

  // After a refusal the goods are read again, and lines that are no longer in stock leave the
  // cart. Without a fresh answer the cart stays as it is. The updater form matters here, because
  // the buyer may have changed quantities during the wait.
  async function handleRefused() {
    const fresh = await reread()
    if (fresh) setCart((lines) => withoutSoldOut(lines, fresh.items))
  }

  return (
    <main className="sf-shop">
      <header>
        <h1>{shop.shop_name}</h1>
        <p>Оберіть товари та залиште контакти — продавець підтвердить замовлення.</p>
      </header>
      {items.length === 0 && <p className="sf-none">Поки немає товарів у наявності.</p>}
      <LongList items={items} textsOf={searchedTexts} searchHint="Пошук товару" isHeld={cart.length > 0}>
        {(drawn) => (
          <div className="sf-grid">
            {drawn.map((product) => {
              // A cart line is identified by the product together with its variation, so product
              // 12 in S and in M makes two lines with separate quantities.
              const keyOf = (variation_sku: string | null) => ({ product_id: product.id, variation_sku })
              return (
                <StorefrontProductCard
                  key={product.id}
                  product={product}
                  cartQty={(sku) => lineQty(cart, keyOf(sku))}
                  onQty={(sku, qty) => setCart((lines) => withLineQty(lines, keyOf(sku), qty))}
                />
              )
            })}
          </div>
        )}
      </LongList>
      <Checkout
        {...{ slug, cart, items, reread, onAccepted }}
        knowsForms={shop.knows_forms === true}
        onRefused={handleRefused}
      />
      <footer>Працює на Kordyx</footer>
    </main>
  )
}
