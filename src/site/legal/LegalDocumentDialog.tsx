/*
 * Shows one legal document in a panel over a backdrop and looks after the keyboard focus while it
 * is there. The close button and a click on the backdrop itself both go through `close` from
 * `useClosing`, and once `isOpen` is false the backdrop carries `data-leaving`. Clicks inside the
 * panel have another target, so they don't close it.
 */
import { X } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { HAS_SUPPORT_BOT, OPERATOR_DETAILS, SUPPORT_BOT_CHAT } from '@/core/ownPages'
import { useClosing } from '@/ui_kit/useClosing'
import { NEW_TAB } from '../content/links'
import { LEGAL_DOCUMENTS } from '../legalDocuments'
import type { LegalKey } from './keys'
import { LegalText } from './LegalText'

/** Lies under the site's header, which stays usable: so it is no modal layer of the kit. */
export default function LegalDocumentDialog({ name, onClose }: { name: LegalKey; onClose: () => void }) {
  const { title, content } = LEGAL_DOCUMENTS[name]
  const { isOpen, close } = useClosing(onClose)
  const closeButton = useRef<HTMLButtonElement>(null)
  // The opener is noted before the focus moves, because afterwards `activeElement` would be the
  // close button. The cleanup gives the focus back on unmount, and `preventScroll` keeps the page
  // from jumping both times.
  useEffect(() => {
    const opener = document.activeElement
    closeButton.current?.focus({ preventScroll: true })
    return () => {
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true })
    }
  }, [])
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard has the close button
    <div
      className="legal-backdrop"
      role="dialog"
      aria-label={title}
      data-leaving={!isOpen || undefined}
      onClick={(event) => event.target === event.currentTarget && close()}
    >
      <article className="legal-panel">
        <button ref={closeButton} type="button" className="site-close" aria-label="Закрити" onClick={close}>
          <X size={16} />
        </button>
        <LegalText content={content} />
        {HAS_SUPPORT_BOT && (
          <p className="legal-help">
            Питання за договором:{' '}
            <a href={SUPPORT_BOT_CHAT} {...NEW_TAB}>
              Телеграм {OPERATOR_DETAILS.tg}
            </a>
          </p>
        )}
      </article>
    </div>
  )
}
