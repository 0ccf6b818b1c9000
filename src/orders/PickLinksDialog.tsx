import { ExternalLink, Link2 } from 'lucide-react'
import { errorText } from '@/core/api/failures'
import { safeHref } from '@/core/safeLink'
import type { EventDialogProps } from '@/core/shell'
import { formatUtcDateTime } from '@/core/time'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { CopyButton } from '@/ui_kit/CopyButton'
import { Dialog } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { usePickLinks } from './orderData'
import { isActiveLink, type PickLinkRecord } from './pickList'
import { askToRevoke } from './picks/revoke'
import './PickLinksDialog.css'

/** Every link that a storekeeper was given in the last 30 days. */
export default function PickLinksDialog({ onClose }: Pick<EventDialogProps, 'onClose'>) {
  const { data, error } = usePickLinks()
  const links = data?.items
  return (
    <Dialog
      icon={Link2}
      title="Посилання для комірника"
      subtitle="Створені за 30 днів. Нове — Замовлення → галочки → «Список для комірника»."
      maxWidth={560}
      zIndex={2000}
      onClose={onClose}
    >
      <div className="pick-links">
        {error && !links && <ErrorNote>Не вдалося завантажити: {errorText(error)}</ErrorNote>}
        {!error && !links && <p role="status">Завантаження…</p>}
        {links?.length === 0 && <p>Посилань ще не створювали.</p>}
        {links?.map((link) => (
          <LinkRow key={link.id} link={link} />
        ))}
      </div>
    </Dialog>
  )
}

function LinkRow({ link }: { link: PickLinkRecord }) {
  const isActive = isActiveLink(link)
  const packed = link.orders_packed
  const state = link.revoked
    ? 'Відкликано'
    : link.expired
      ? 'Термін минув'
      : `Діє до ${formatUtcDateTime(link.expires_at)}`
  return (
    <section data-over={!isActive || undefined}>
      <p>
        <b>{formatUtcDateTime(link.created_at)}</b>
        <span data-done={(link.orders > 0 && packed >= link.orders) || undefined}>
          запаковано {packed} з {link.orders}
        </span>
        <span>{state}</span>
      </p>
      {isActive && (
        <div>
          <CopyButton text={link.url} copiedMs={1600} />
          <ButtonLink icon={ExternalLink} href={safeHref(link.url)} target="_blank" rel="noopener noreferrer">
            Відкрити
          </ButtonLink>
          <Button kind="ghost" onClick={() => askToRevoke(link.id).catch(() => {})}>
            Відкликати
          </Button>
        </div>
      )}
    </section>
  )
}
