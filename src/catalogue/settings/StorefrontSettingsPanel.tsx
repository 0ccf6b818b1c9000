import { ChevronDown, Store } from 'lucide-react'
import { useState } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { canDo } from '@/core/rights'
import { useShops } from '@/core/shop'
import { tapFeedback } from '@/core/sound'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { ChannelBlock } from './ChannelBlock'
import { ImportBlock } from './ImportBlock'
import { PaymentsBlock } from './PaymentsBlock'
import { StorefrontBlock, storefrontAddress } from './StorefrontBlock'
import { usePaymentSettings, useStorefrontSettings, useTelegramChannel } from './settingsData'
import '@/ui_kit/LGHeader.css'
import './settings.css'

/** How the own catalogue reaches buyers: the storefront, its payments, the Telegram channel; and the import from a site. */
export function StorefrontSettingsPanel() {
  const [isOpen, setOpen] = useState(false)
  const storefront = useStorefrontSettings()
  const payments = usePaymentSettings()
  const channel = useTelegramChannel()
  const slug = storefront.data?.slug
  const { shops = [] } = useShops()

  function handleToggle() {
    tapFeedback()
    setOpen(!isOpen)
  }

  return (
    <section className="kx-card sfs">
      <button type="button" className="sfs-head" aria-expanded={isOpen} onClick={handleToggle}>
        <span className="lg-header-icon">
          <Store size={18} strokeWidth={1.8} />
        </span>
        <span>
          <b>Публічна вітрина та оплати</b>
          <small>{slug ? storefrontAddress(slug) : 'Лінк для Instagram / Telegram bio'}</small>
        </span>
        <ChevronDown size={17} />
      </button>
      {/* Only hidden: folding the panel loses nothing that is typed. */}
      <div className="sfs-blocks" hidden={!isOpen}>
        <div>
          {shops.length > 1 && !getActiveShopId() && (
            <Note tone="warning">
              Вітрина, оплати, канал та імпорт у кожного ФОПа свої. Зараз ви бачите всі ФОПи разом: спершу оберіть
              потрібний у перемикачі ФОПів.
            </Note>
          )}
          <Loaded read={storefront}>{(settings) => <StorefrontBlock settings={settings} />}</Loaded>
        </div>
        <div>
          <Loaded read={payments}>{(settings) => <PaymentsBlock settings={settings} />}</Loaded>
        </div>
        <div>
          <Loaded read={channel}>{(settings) => <ChannelBlock settings={settings} />}</Loaded>
        </div>
        {canDo('stock_edit') && canDo('prices') && (
          <div>
            <ImportBlock />
          </div>
        )}
      </div>
    </section>
  )
}
