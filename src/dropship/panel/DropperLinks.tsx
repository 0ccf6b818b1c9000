/*
 * Shows the links as a row of chips and, below them, the address bar and the orders of the
 * selected one. The selection lives in the parent: a chip reports its id through `onSelect`, and
 * the new `selected` comes back as a prop. Chips and bar write separately, so a deletion that runs
 * on one chip doesn't disable the others.
 */
import { Pencil, Power, Truck, X } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { atFirstClick } from '@/core/doublePress'
import { canDo } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { CopyField } from '@/ui_kit/CopyField'
import { EmptyState } from '@/ui_kit/EmptyState'
import { Loaded } from '@/ui_kit/Loaded'
import { type DropperLinkRecord, PLAIN_FAILURE } from '../dropper'
import { deleteDropperLink, switchDropperLink, type useDropperLinks } from '../dropperData'
import { EditDropperLinkDialog } from '../link_form/EditDropperLinkDialog'
import { LinkOrders } from './LinkOrders'
import './panel.css'

interface Props {
  read: ReturnType<typeof useDropperLinks>
  /** None when there are no links. */
  selected: DropperLinkRecord | undefined
  onSelect: (id: number) => void
}

export const DropperLinks = ({ read, selected, onSelect }: Props) => (
  <Loaded read={read}>
    {({ links }) => {
      // The missing selection decides here, not the length of `links`, so the parent has to pass a
      // link whenever there is one.
      if (!selected)
        return (
          <EmptyState
            icon={Truck}
            title="Немає посилань для дроперів — створи їх у Складі, обравши товари чекбоксами."
          />
        )
      // Chips compare by identity: `selected` must be the very object from `links`, as an equal
      // copy would leave no chip marked. The keys hold the id so that another link starts the bar
      // and the orders afresh, without an open dialog, ticks or a page number from the last one.
      // The `bar` prefix keeps the two sibling keys apart.
      return (
        <>
          <div className="kx-buttons">
            {links.map((link) => (
              <LinkChip key={link.id} link={link} isSelected={link === selected} onSelect={onSelect} />
            ))}
          </div>
          <LinkBar key={`bar ${selected.id}`} link={selected} />
          <LinkOrders key={selected.id} link={selected} />
        </>
      )
    }}
  </Loaded>
)

function LinkChip({
  link,
  isSelected,
  onSelect,
}: { link: DropperLinkRecord; isSelected: boolean } & Pick<Props, 'onSelect'>) {
  const { id, name, orders_count, is_active } = link
  const { write, isBusy } = useWrite({ otherwise: PLAIN_FAILURE, notice: 'Посилання не видалено' })

  // Orders go together with the link, so the question names their count; nothing is sent unless it
  // is accepted.
  function remove() {
    const question = `Видалити посилання «${name}» повністю? Разом з ним видаляться всі його замовлення (${orders_count}). Товар що був списаний зі складу — повернеться, крім відправленого покупцям.`
    if (confirm(question)) void write(() => deleteDropperLink(link))
  }

  return (
    <span className="drop-link" data-off={!is_active || undefined}>
      <Button kind={isSelected ? 'primary' : undefined} aria-pressed={isSelected} onClick={() => onSelect(id)}>
        <span>
          {name} ({orders_count}){!is_active && ' · вимкнено'}
        </span>
      </Button>
      {canDo('order_cancel') && (
        <button type="button" title="Видалити посилання повністю" disabled={isBusy} onClick={remove}>
          <X size={12} />
        </button>
      )}
    </span>
  )
}

/**
 * `link.url` has to start with a slash, because the origin ends without one. The power button
 * sends the wanted state, the opposite of the drawn one, and not a bare toggle: sending the same
 * request twice asks for the same result.
 */
function LinkBar({ link }: { link: DropperLinkRecord }) {
  const [isEditing, setEditing] = useState(false)
  const { write, isBusy } = useWrite({ otherwise: PLAIN_FAILURE, notice: 'Посилання не змінено' })
  return (
    <div className="drop-address">
      <CopyField value={location.origin + link.url} copyLabel="Скопіювати" copiedLabel="Скопійовано ✓">
        {canDo('prices') && (
          <>
            <Button
              icon={Power}
              disabled={isBusy}
              onClick={atFirstClick(() => write(() => switchDropperLink(link.id, !link.is_active)))}
            >
              {link.is_active ? 'Вимкнути' : 'Увімкнути'}
            </Button>
            <Button icon={Pencil} onClick={() => setEditing(true)}>
              Редагувати
            </Button>
          </>
        )}
      </CopyField>
      {isEditing && <EditDropperLinkDialog link={link} onClose={() => setEditing(false)} />}
    </div>
  )
}
