import { useShops } from '@/core/shop'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { Loaded } from '@/ui_kit/Loaded'
import { ShopAutomationToggles } from './standard/ShopAutomationToggles'
import './automations.css'

/** The routines of all shops, as a section of the settings. */
export default function StockAutomationDialog() {
  const { shops: data, error, mutate } = useShops()
  return (
    <Loaded read={{ data, error, mutate }} empty="Спершу додай ФОП у розділі «ФОПи».">
      {(shops) => (
        <div className="auto-stack auto-section">
          <AccountFieldset>
            {shops.map((shop) => (
              <section key={shop.id} className="auto-box" aria-label={shop.name}>
                <div>
                  <b className="auto-link">{shop.name}</b>
                  <p className="kx-hint">Робить рутину сама — без ручних кліків по кожному замовленню</p>
                </div>
                <ShopAutomationToggles shop={shop} />
              </section>
            ))}
          </AccountFieldset>
        </div>
      )}
    </Loaded>
  )
}
