/*
 * Draws one ad project as a card with its product, order count and moderation state, and with
 * actions to edit, open, copy the link and delete. Editing is left to the parent through onEdit,
 * while deletion runs here and relies on deleteAdProject to refresh the lists. Opening and copying
 * share one checked address, so both are unavailable when there is none.
 */
import { Check, Copy, ShieldOff, ShoppingBag, Trash2 } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { safeHref } from '@/core/safeLink'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { Pill } from '@/ui_kit/Pill'
import { Thumb } from '@/ui_kit/Thumb'
import { useCopied } from '@/ui_kit/useCopied'
import type { AdProjectRecord } from '../adProject'
import { adsFormatUah } from '../adsFormat'
import { adsErrorText } from '../adsRequests'
import { deleteAdProject } from '../projectData'
import { ModerationBadge } from './ModerationBadge'

export function AdProjectRow({
  project,
  onEdit,
}: {
  project: AdProjectRecord
  onEdit: (project: AdProjectRecord) => void
}) {
  // The order count may be absent from the record and is then shown as 0, with the neutral tone.
  const { product, landing, orders = 0 } = project
  // The copy button shows its check mark for 1,500 milliseconds before the copy icon returns.
  const { isCopied, copy } = useCopied(1_500)
  const { write, isBusy } = useWrite()
  // Passes through safeHref before it is used as a link. When the result is empty, the link is
  // marked as disabled and the copy button is disabled too.
  const address = safeHref(landing?.preview_url)

  // Nothing is sent unless the user confirms. The error is caught inside the write, so a failure
  // is told by an alert and the card stays. Since deleteAdProject also awaits the refresh, the
  // delete button stays disabled until the lists are read again, which prevents a second request
  // for the same project.
  function handleDelete() {
    if (confirm(`Видалити рекламу «${product.name}»? Лендинг перестане відкриватись. Замовлення залишаться.`))
      void write(() => deleteAdProject(project.id).catch((problem) => alert(adsErrorText(problem))))
  }

  return (
    <article className="kx-card ad-project">
      <Thumb url={product.image} size={56} />
      <div className="ad-about">
        <b>{product.name || 'Товар видалено'}</b>
        <span className="ad-facts">
          {product.sku && <span>{product.sku}</span>}
          {product.price !== null && <span>{adsFormatUah(product.price)}</span>}
          <Pill tone={orders > 0 ? 'positive' : 'neutral'}>
            <ShoppingBag size={12} /> {orders} замовл.
          </Pill>
          {landing?.disabled_by_admin && (
            <Pill tone="negative">
              <ShieldOff size={12} /> вимкнено адміністратором
            </Pill>
          )}
          <ModerationBadge moderation={project.moderation} isCompact />
        </span>
      </div>
      <div className="ad-actions">
        <Button size="lg" kind="primary" onClick={() => onEdit(project)}>
          Редагувати лендинг
        </Button>
        <ButtonLink size="lg" href={address} aria-disabled={!address} target="_blank" rel="noopener noreferrer">
          Відкрити лендинг
        </ButtonLink>
        <Button
          size="lg"
          title="Копіювати посилання"
          aria-label="Копіювати посилання"
          disabled={!address}
          onClick={() => address && copy(address)}
        >
          {isCopied ? <Check size={15} /> : <Copy size={15} />}
        </Button>
        <Button
          icon={Trash2}
          size="lg"
          className="ad-delete"
          title="Видалити"
          aria-label="Видалити"
          disabled={isBusy}
          onClick={handleDelete}
        ></Button>
      </div>
    </article>
  )
}
