import { ChevronDown, X } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import { hideCompetitor, type Listing, restoreCompetitor, useHiddenCompetitors } from './competitorData'

export function useHideCompetitor(listing: Listing) {
  const { write, error } = useWrite({ otherwise: 'Не вдалося приховати' })
  return { error, hide: (url: string) => write(() => hideCompetitor(listing, url), { key: url }) }
}

export const NotMyCompetitorButton = ({ onClick }: { onClick: () => void }) => (
  <IconButton icon={X} title="Це не мій конкурент" onClick={onClick} />
)

export function HiddenCompetitorsList({ listing, error }: { listing: Listing; error: string | null }) {
  const items = useHiddenCompetitors(listing).data?.items ?? []
  const [isOpen, setOpen] = useState(false)
  const { write, isRunning } = useWrite({ notice: 'Не вдалося повернути' })
  return (
    <>
      <ErrorNote error={error} />
      {items.length > 0 && (
        <button type="button" className="prd-bare prd-inline" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          <small>Приховані: {items.length}</small>
          <ChevronDown size={14} className="prd-chevron" aria-hidden="true" />
        </button>
      )}
      {isOpen && items.length > 0 && (
        <ul className="prd-rows">
          {items.map(({ key, seller, name, price }) => (
            <li key={key} className="prd-row">
              <div className="prd-main">
                <span>
                  {seller || 'Без назви'}
                  {price ? ` · ${formatUah(price, { unit: 'грн' })}` : ''}
                </span>
                <small className="prd-clip" title={name}>
                  {name}
                </small>
              </div>
              <Button disabled={isRunning(key)} onClick={() => write(() => restoreCompetitor(listing, key), { key })}>
                Повернути
              </Button>
            </li>
          ))}
        </ul>
      )}
    </>
  )
}
