import { Send, X } from 'lucide-react'
import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { FloatingBar } from '@/ui_kit/FloatingBar'
import { IconButton } from '@/ui_kit/IconButton'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import type { Selection } from '@/ui_kit/useSelection'
import type { CustomerRecord } from '../customer'

const bulkMessageDialog = loadable(() => import('./BulkMessageDialog'))

interface Props {
  selection: Selection<number>
  rows: readonly CustomerRecord[]
}
/** It counts the ticked buyers of all pages; a message goes to those among `rows`. */
export function SelectionBar({ selection, rows }: Props) {
  const [addressees, setAddressees] = useState<CustomerRecord[] | null>(null)
  const maySend = canDo('bulk_export')
  const here = rows.filter(({ id }) => selection.has(id))
  const refusal = maySend ? here.length === 0 && 'На цій сторінці немає обраних покупців' : NO_RIGHT_TEXT
  return (
    <>
      <ThemedPortal>
        <FloatingBar aria-label="Обрані покупці">
          <b className="buyer-ticked">
            Обрано: {selection.selected.size}
            {rows.length > 0 && here.length < selection.selected.size && ` · на цій сторінці ${here.length}`}
          </b>
          <Button
            icon={Send}
            kind="primary"
            disabled={Boolean(refusal)}
            title={refusal || 'Обраним на цій сторінці'}
            onClick={() => setAddressees(here)}
          >
            Розсилка
          </Button>
          <IconButton icon={X} title="Скинути вибір" onClick={selection.clear} />
        </FloatingBar>
      </ThemedPortal>
      {addressees && <LazyPart part={bulkMessageDialog} customers={addressees} onClose={() => setAddressees(null)} />}
    </>
  )
}
