/*
 * Shows the state of a storekeeper's link together with the ways to pass it on. On a phone the
 * summary is a button that unfolds the rest, and sending goes through the system's share sheet;
 * elsewhere everything is open and the main button copies. Copying and revoking are left to the
 * parent through callbacks.
 */
import { ChevronDown, Copy, Send } from 'lucide-react'
import { useState } from 'react'
import { telegramShare, viberForward } from '@/core/chatLinks'
import { parseServerDate } from '@/core/time'
import { useIsMobile } from '@/core/useIsMobile'
import { Button, ButtonLink } from '@/ui_kit/Button'
import type { PickLinkRecord } from '../pickList'

const TITLE = 'Список для комірника'
/**
 * Gives undefined when the time can't be parsed; the summary then leaves out its "діє до" part.
 */
const dayAndMonth = (time: string) =>
  parseServerDate(time)?.toLocaleDateString('uk-UA', { day: 'numeric', month: 'long' })

interface Props {
  link: PickLinkRecord
  /** Made just now, to be sent at once. */
  isNew: boolean
  /**
   * Disables revoking only; the link can still be copied or sent meanwhile.
   */
  isBusy: boolean
  onCopy: () => void
  onRevoke: () => void
}
/** The storekeeper's link while it works: how far the packing is, and the ways to send it. Phones fold the ways. */
export function PickLinkBand({ link, isNew, isBusy, onCopy, onRevoke }: Props) {
  const isMobile = useIsMobile()
  // `isNew` counts only at the first render: a later change of the prop neither folds nor unfolds
  // the band.
  const [isUnfolded, setUnfolded] = useState(isNew)
  const until = dayAndMonth(link.expires_at)
  const packed = `Посилання для комірника · запаковано ${link.orders_packed} з ${link.orders}${until ? ` · діє до ${until}` : ''}`

  async function send() {
    try {
      await navigator.share({ title: TITLE, url: link.url })
    } catch (problem) {
      // Closing the share sheet rejects with AbortError, and then nothing more should happen. Any
      // other failure falls back to copying, including a browser without `navigator.share`, where
      // the call itself throws inside the `try`.
      const isCanceled = problem instanceof DOMException && problem.name === 'AbortError'
      if (!isCanceled) onCopy()
    }
  }

  return (
    <section className="pick-link" aria-label="Посилання для комірника">
      {isMobile ? (
        <button type="button" aria-expanded={isUnfolded} onClick={() => setUnfolded(!isUnfolded)}>
          {packed}
          <ChevronDown size={16} aria-hidden="true" />
        </button>
      ) : (
        <p>{packed}</p>
      )}
      {(isUnfolded || !isMobile) && (
        <>
          <input
            className="kx-input"
            readOnly
            aria-label="Посилання для комірника"
            value={link.url}
            onFocus={({ target }) => target.select()}
          />
          <div>
            {isMobile ? (
              <Button icon={Send} onClick={send}>
                Надіслати
              </Button>
            ) : (
              <Button icon={Copy} onClick={onCopy}>
                Скопіювати
              </Button>
            )}
            <ButtonLink href={viberForward(`${TITLE}: ${link.url}`)}>Viber</ButtonLink>
            <ButtonLink href={telegramShare(link.url, TITLE)} target="_blank" rel="noopener noreferrer">
              Telegram
            </ButtonLink>
            <Button kind="ghost" disabled={isBusy} onClick={onRevoke}>
              Відкликати
            </Button>
          </div>
        </>
      )}
    </section>
  )
}
