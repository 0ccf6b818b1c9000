import { X } from 'lucide-react'
import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { FloatingBar } from '@/ui_kit/FloatingBar'
import { IconButton } from '@/ui_kit/IconButton'
import type { DropperSelection } from './useDropperSelection'

const createDropperLinkDialog = loadable(() => import('@/dropship/CreateDropperLinkDialog'))

interface Props {
  selection: DropperSelection
  isMobile: boolean
}
export default function DropperSelectionBar({ selection, isMobile }: Props) {
  const { names, pageSize, here, hasWholePage, isPageOld, addPage, clear } = selection
  // The dialog stays on its new link after the selection is emptied.
  const [offered, setOffered] = useState<typeof names | null>(null)
  return (
    <>
      {names.size > 0 && (
        <FloatingBar aria-label="Вибрані товари">
          <span>
            {isMobile ? 'Обрано: ' : 'Обрано для дропшипінгу: '}
            <b>{names.size}</b>
            {!isMobile && here < names.size && ` · на цій сторінці ${here}`}
          </span>
          {!hasWholePage && (
            <Button title="Додати до вибору всі товари на цій сторінці Складу" disabled={isPageOld} onClick={addPage}>
              {isMobile ? 'Всі' : `Вибрати всі (${pageSize})`}
            </Button>
          )}
          <Button
            kind="primary"
            disabled={!canDo('prices')}
            title={canDo('prices') ? undefined : NO_RIGHT_TEXT}
            onClick={() => setOffered(names)}
          >
            {isMobile ? 'Посилання для дропера' : 'Створити посилання для дропера'}
          </Button>
          <IconButton icon={X} title="Скинути вибір" onClick={clear} />
        </FloatingBar>
      )}
      {offered && (
        <LazyPart
          part={createDropperLinkDialog}
          skus={[...offered.keys()]}
          names={Object.fromEntries(offered)}
          onCreated={clear}
          onClose={() => setOffered(null)}
        />
      )}
    </>
  )
}
