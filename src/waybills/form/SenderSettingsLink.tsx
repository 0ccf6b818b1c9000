import { useState } from 'react'
import { sendEvent } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useShops } from '@/core/shop'

const npSettings = loadable(() => import('../NpSettingsDialog'))

/** To the sender of a ФОП's Nova Poshta parcels, over whatever needs one; without a key, to the key first. */
export function SenderSettingsLink({ shopId, onClose }: { shopId: number; onClose?: () => void }) {
  const [isOpen, setOpen] = useState(false)
  const hasKey = useShops().shops?.find(({ id }) => id === shopId)?.has_np !== false
  const handlePress = () => (hasKey ? setOpen(true) : sendEvent('open-shops', { shopId, focus: 'np', isErrand: true }))
  const handleClose = () => {
    setOpen(false)
    onClose?.()
  }
  return (
    <>
      <button type="button" className="wb-link" onClick={handlePress}>
        {hasKey ? 'Обрати відправника →' : 'Додати ключ Нової Пошти →'}
      </button>
      {isOpen && <LazyPart part={npSettings} shopId={shopId} onClose={handleClose} />}
    </>
  )
}
