/*
 * Lets the user pick orders that have a waybill and makes a link with them for the storekeeper.
 * The parent owns the ticks; this bar keeps only the last link made and the ids that went into it,
 * so it can warn when orders were ticked later.
 */
import { PackageCheck } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { safeHref } from '@/core/safeLink'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { CopyField } from '@/ui_kit/CopyField'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import type { DropperOrderRecord } from '../dropper'
import { createStorekeeperLink } from '../dropperData'

/** The storekeeper would look for goods that have long been sent. */
const isToPack = ({ delivery_state }: DropperOrderRecord) => delivery_state === null || delivery_state === 'created'

interface Props {
  orders: readonly DropperOrderRecord[]
  sel: readonly number[]
  setSel: (ids: readonly number[]) => void
}

export function StorekeeperLinkBar({ orders, sel, setSel }: Props) {
  // `ids` is what the link was made with. Made with 4 and now 4 and 7 ticked, the warning shows;
  // unticking 4 alone doesn't raise it.
  const [made, setMade] = useState<{ address: string; ids: readonly number[] }>()
  const { write, isBusy, error } = useWrite({ otherwise: byStatus })
  const labelled = orders.filter(({ status }) => status === 'ttn_created')
  if (labelled.length === 0) return null
  // An order may have been deleted since it was ticked.
  const chosen = labelled.map(({ id }) => id).filter((id) => sel.includes(id))
  // Narrower than `labelled`: parcels already on their way aren't picked by the common tick,
  // though one ticked by hand still goes into the link.
  const ready = labelled.filter(isToPack).map(({ id }) => id)
  // `every` is true for an empty list, hence the length check. With 4 and 7 ready and 4 and 9
  // ticked this is false, and a click sets 4 and 7, dropping 9; the next click clears the ticks.
  const hasAll = ready.length > 0 && ready.every((id) => sel.includes(id))

  async function create() {
    // The old address goes first: if the request fails, it must not pass for the new link.
    setMade(undefined)
    setMade({ address: await createStorekeeperLink(chosen), ids: chosen })
  }

  return (
    <div className="drop-storekeeper">
      <header>
        <CheckLine checked={hasAll} onChange={() => setSel(hasAll ? [] : ready)}>
          Вибрати всі з ТТН · {ready.length}
        </CheckLine>
        <Button
          icon={PackageCheck}
          isBusy={isBusy}
          busyLabel="Створюю…"
          disabled={chosen.length === 0}
          onClick={() => write(create)}
        >
          {`Посилання для комірника${chosen.length > 0 ? ` · ${chosen.length}` : ''}`}
        </Button>
      </header>
      <ErrorNote error={error} />
      {made && chosen.some((id) => !made.ids.includes(id)) && (
        <Note tone="warning">Позначених пізніше в цьому посиланні немає: створіть його ще раз.</Note>
      )}
      {made && (
        <div className="drop-address">
          <CopyField value={made.address} copiedMs={1500}>
            <ButtonLink href={safeHref(made.address)} target="_blank" rel="noreferrer">
              Відкрити
            </ButtonLink>
          </CopyField>
          <p className="kx-hint">
            Комірник бачить товари, кількість і ТТН, відмічає «Запаковано». Діє 7 днів, без входу.
          </p>
        </div>
      )}
    </div>
  )
}
