import { Settings2, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { namedFields } from '@/core/api/fieldRefusals'
import { useWrite } from '@/core/api/useWrite'
import { isSameValue } from '@/core/merged'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Note } from '@/ui_kit/Note'
import { saveForm } from '@/ui_kit/saveForm'
import { mayLink } from '../offers/offerRules'
import type { SupplierFeedRecord } from '../supplierFeed'
import { deleteFeed, feedIn, saveFeed } from './feedsData'
import { feedName } from './feedTexts'
import { PricingRulesFields, RULE_NAMES, ruleText, SwitchRow } from './PricingRulesFields'

const keepsStock = ({ enabled, sync_qty }: SupplierFeedRecord) => enabled && sync_qty

const FEED_FIELDS = { ...RULE_NAMES, name: 'Назва', url: 'Посилання', enabled: 'Оновлювати прайс щогодини' }

interface Props {
  feed: SupplierFeedRecord
  onSaved: () => void
  /** Whoever hears it takes the dialog away. */
  onDeleted: () => void
  onClose: () => void
}

export function FeedSettingsDialog({ feed, onSaved, onDeleted, onClose }: Props) {
  const [opened] = useState(feed)
  const [draft, setDraft] = useState(feed)
  const [isDeleting, setDeleting] = useState(false)
  const { write, isBusy, error } = useWrite({ otherwise: namedFields })

  // The rules decide the stock and the prices of everything that is linked.
  const mayRule = feed.linked === 0 || mayLink(draft)
  const save = () => saveForm(feedIn(feed.id), { opened, typed: draft, names: FEED_FIELDS, textOf: ruleText }, saveFeed)
  const handleSubmit = () => write(save, { onDone: onSaved })
  const handleDelete = (takesOffSale: boolean) => write(() => deleteFeed(feed.id, takesOffSale), { onDone: onDeleted })

  return (
    <FormDialog
      isFinal
      icon={Settings2}
      title="Налаштування прайсу"
      subtitle={feedName(feed)}
      maxWidth={580}
      isBusy={isBusy}
      canSubmit={mayRule}
      isDirty={!isSameValue(draft, opened)}
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      <TextField label="Назва" value={draft.name ?? ''} onChange={(name) => setDraft({ ...draft, name })} />
      <TextField label="Посилання" type="url" value={draft.url} onChange={(url) => setDraft({ ...draft, url })} />
      <PricingRulesFields rules={draft} onChange={setDraft} />
      <SwitchRow
        label="Оновлювати прайс щогодини"
        value={draft.enabled}
        onChange={(enabled) => setDraft({ ...draft, enabled })}
      />
      {feed.linked > 0 && keepsStock(opened) && !keepsStock(draft) && (
        <Note tone="warning">
          Звʼязані товари й далі продаватимуться з тим залишком постачальника, який є зараз. Щоб зняти їх з продажу,
          відвʼяжіть їх від прайсу.
        </Note>
      )}
      {!mayRule && <p className="kx-hint">{NO_RIGHT_TEXT}</p>}
      <ErrorNote error={error} />
      {/* The question opens below the edge of a low window, where the button was the last thing in sight. */}
      <div className="feed-delete" ref={isDeleting ? bringIntoView : undefined}>
        {isDeleting ? (
          <>
            <p>
              Видалити прайс? Товари на маркетплейсах лишаться, але ціна й залишок від цього постачальника більше не
              оновлюватимуться. Що зробити із залишком звʼязаних товарів?
            </p>
            <Button onClick={() => setDeleting(false)}>Скасувати</Button>
            <Button kind="danger" disabled={isBusy} onClick={() => handleDelete(false)}>
              Видалити, залишок лишити
            </Button>
            {canDo('stock_edit') && (
              <Button kind="danger" disabled={isBusy} onClick={() => handleDelete(true)}>
                <b>Видалити і зняти з продажу</b>
              </Button>
            )}
          </>
        ) : (
          <Button icon={Trash2} kind="danger" onClick={() => setDeleting(true)}>
            Видалити прайс
          </Button>
        )}
      </div>
    </FormDialog>
  )
}
