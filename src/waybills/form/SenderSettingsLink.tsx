import { sendEvent } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useShops } from '@/core/shop'

const npSettings = loadable(() => import('../NpSettingsDialog'))

interface Props {
  shopId: number
  /** Kept by whoever shows the link: while the settings are open it stays, though a sender is chosen by then. */
  isOpen: boolean
  setOpen: (isOpen: boolean) => void
  onClose?: () => void
}
/** To the sender of a ФОП's Nova Poshta parcels, over whatever needs one; without a key, to the key first. */
export function SenderSettingsLink({ shopId, isOpen, setOpen, onClose }: Props) {
  const hasKey = useShops().shops?.find(({ id }) => id === shopId)?.has_np !== false
  function handlePress() {
    if (hasKey) return setOpen(true)
    // The sender is chosen there too, and the refusal would outlive it.
    onClose?.()
    sendEvent('open-shops', { shopId, focus: 'np', isErrand: true })
  }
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
