import { Rss } from 'lucide-react'
import { useState } from 'react'
import { namedFields } from '@/core/api/fieldRefusals'
import { useWrite } from '@/core/api/useWrite'
import { isSameValue } from '@/core/merged'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { Field, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { GradientSpinner } from '@/ui_kit/spinners'
import { DEFAULT_PRICING_RULES } from '../pricingRules'
import type { FeedPreviewRecord } from '../supplierFeed'
import { FeedPreview } from './FeedPreview'
import { addFeed, previewFeed, rereadFeeds } from './feedsData'
import { PricingRulesFields } from './PricingRulesFields'

export function AddFeedDialog({ onAdded, onClose }: { onAdded: (id: number) => void; onClose: () => void }) {
  const [url, setUrl] = useState('')
  const [name, setName] = useState('')
  const [rules, setRules] = useState(DEFAULT_PRICING_RULES)
  const [preview, setPreview] = useState<FeedPreviewRecord | null>(null)
  const { write, isBusy, isRunning, error } = useWrite({ otherwise: namedFields })
  const canCheck = !isBusy && url.trim() !== ''

  function check() {
    if (!canCheck) return
    setPreview(null)
    void write(async () => setPreview(await previewFeed(url)), { key: 'preview' })
  }

  return (
    <FormDialog
      isFinal
      icon={Rss}
      title="Додати прайс постачальника"
      subtitle="Посилання на XML/YML, CSV, Excel або Google-таблицю"
      maxWidth={580}
      submitLabel="Додати"
      busyLabel="Додаю…"
      isDirty={!isSameValue(rules, DEFAULT_PRICING_RULES)}
      canSubmit={preview !== null && !isBusy}
      error={error}
      onSubmit={() =>
        write(() => addFeed({ ...rules, url, name: name.trim() || null }), {
          onDone: onAdded,
          reread: rereadFeeds,
        })
      }
      onClose={onClose}
    >
      <Field
        label="Посилання на прайс"
        hint="Google-таблиця: «Поділитися» → «Усі, хто має посилання». Колонки визначаємо самі: назва, артикул, ціна, кількість, фото."
      >
        {(control) => (
          <div className="feed-link">
            <input
              {...control}
              className="lg-input"
              type="url"
              placeholder="https://supplier.example/price.xml"
              // biome-ignore lint/a11y/noAutofocus: the link is all that the dialog begins with
              autoFocus={!NO_AUTO_KEYBOARD}
              value={url}
              onChange={({ target }) => setUrl(target.value)}
              onKeyDown={(event) => {
                if (event.key !== 'Enter') return
                event.preventDefault()
                check()
              }}
            />
            <Button size="lg" disabled={!canCheck} onClick={check}>
              {isRunning('preview') && <GradientSpinner size="sm" />}
              Перевірити
            </Button>
          </div>
        )}
      </Field>
      {preview && (
        <>
          <FeedPreview preview={preview} />
          <TextField
            label="Назва постачальника"
            placeholder="Напр. «Електроніка Опт»"
            value={name}
            onChange={setName}
          />
          <PricingRulesFields rules={rules} onChange={setRules} />
        </>
      )}
    </FormDialog>
  )
}
