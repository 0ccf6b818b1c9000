import { Boxes, Plus } from 'lucide-react'
import { useState } from 'react'
import { fieldsOrStatus } from '@/core/api/fieldRefusals'
import { useWrite } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { isLossAccepted } from '@/core/unsaved'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { KitCard } from './kits/KitCard'
import { KitEditor } from './kits/KitEditor'
import { deleteKit, useKits } from './kits/kitsData'
import './kits/kits.css'

const DELETE_NOTES = {
  shared:
    'Залишок артикулу в Складі стане 0: на полиці лежать складові. Далі це буде звичайний товар — складові більше не впливатимуть на нього.',
  own: 'Залишок артикулу в Складі лишиться як зараз, далі це буде звичайний товар — складові більше не впливатимуть на нього.',
}
const NEW_KIT = Symbol('new kit')

/** Articles that are sold as sets of other articles. */
export default function KitsModal({ onClose, onDone }: { onClose: () => void; onDone?: () => void }) {
  const kits = useKits()
  /** The article of the kit in the editor. */
  const [edited, setEdited] = useState<string | typeof NEW_KIT | null>(null)
  const [isChanged, setChanged] = useState(false)
  const [flash, setFlash] = useState<string | null>(null)
  const { write, error, forgetFailure } = useWrite({ otherwise: fieldsOrStatus })
  const isShared = kits.data?.stock_sync_enabled ?? true

  function tell(text: string | null) {
    setFlash(text)
    forgetFailure()
  }
  function edit(kit: typeof edited) {
    setEdited(kit)
    setChanged(false)
  }
  const mayLeaveEditor = () => !isChanged || isLossAccepted()
  function handleNew() {
    if (!mayLeaveEditor()) return
    tell(null)
    edit(NEW_KIT)
  }
  function handleSaved(text: string) {
    edit(null)
    tell(text)
    onDone?.()
  }
  async function handleDelete(sku: string) {
    if (!confirm(`Видалити комплект ${sku.toUpperCase()}?\n\n${DELETE_NOTES[isShared ? 'shared' : 'own']}`)) return
    tell(null)
    if (!(await write(() => deleteKit(sku, isShared), { key: sku }))) return
    tell(`Комплект ${sku.toUpperCase()} видалено`)
    onDone?.()
  }

  const editing = { onChange: () => setChanged(true), onCancel: () => edit(null), onSaved: handleSaved }
  return (
    <Dialog
      icon={Boxes}
      title="Комплекти"
      subtitle="Продали складову окремо — комплект з нею зменшується сам; продали комплект — списуються складові"
      maxWidth={720}
      isDirty={isChanged}
      onClose={onClose}
    >
      <div className="lg-body kit-body">
        {!isShared && (
          <Note tone="warning">
            Комплекти працюють зі спільним складом. Поки спільний склад не увімкнено, комплекти можна створити, але
            залишки за ними не змінюються.
          </Note>
        )}
        {kits.data && <ErrorNote error={kits.error} otherwise={fieldsOrStatus} />}
        {edited === NEW_KIT && <KitEditor {...editing} />}
        <Loaded
          read={kits}
          loadingText="Завантажую…"
          isEmpty={({ items }) => items.length === 0}
          empty={edited !== NEW_KIT && <NoKits />}
        >
          {({ items }) => (
            <div className="kit-list">
              {items.map((kit) =>
                kit.sku === edited ? (
                  <KitEditor key={kit.sku} kit={kit} {...editing} />
                ) : (
                  <KitCard
                    key={kit.sku}
                    kit={kit}
                    isShared={isShared}
                    onEdit={() => mayLeaveEditor() && edit(kit.sku)}
                    onDelete={() => handleDelete(kit.sku)}
                  />
                ),
              )}
            </div>
          )}
        </Loaded>
        <ErrorNote error={error} />
        {flash && (
          <Note key={flash} ref={bringIntoView} tone="positive">
            {flash}
          </Note>
        )}
      </div>
      {canDo('stock_edit') && edited !== NEW_KIT && (
        <DialogFooter>
          <Button icon={Plus} size="lg" kind="primary" onClick={handleNew}>
            Створити комплект
          </Button>
        </DialogFooter>
      )}
    </Dialog>
  )
}

const NoKits = () => (
  <Note>
    Комплектів ще немає. Приклад: штани продаєте окремо і в костюмі. Створіть комплект з артикулом костюма і складовими
    «штани × 1» та «піджак × 1» — тоді продаж штанів зменшить і костюм, а продаж костюма спише штани й піджак.
  </Note>
)
