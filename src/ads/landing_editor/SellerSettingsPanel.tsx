/*
 * Edits the ad settings that one seller shares across landings, as a form built from a table of
 * field descriptions. The form hook holds the typed text, the busy flag and the error; the panel
 * itself keeps just whether the last save went through. Typing goes by `handleType` into the hook,
 * and submitting hands the hook a function that stores the settings and then calls `onSaved`. The
 * status line puts an error before the saved mark.
 */
import { Check } from 'lucide-react'
import { type ComponentProps, type FormEvent, useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { type AdSettingsRecord, WARRANTY_LIMIT } from '../adProject'
import { saveAdSettings, useAdSettings, useAdSettingsForm } from '../projectData'
import { Counter, EditorField } from './EditorControls'

/**
 * A row added here becomes an input with no change to the markup. Its props are spread before
 * `id`, `value` and `onChange`, so a row can't break the link between an input and the form.
 */
const FIELDS: [key: keyof AdSettingsRecord, label: string, hint: string, input: ComponentProps<'input'>][] = [
  [
    'landing_phone',
    'Телефон на лендингу',
    'Для дзвінків покупців. Формат +380XXXXXXXXX.',
    { inputMode: 'tel', placeholder: '+380' },
  ],
  [
    'warranty_text',
    'Гарантія',
    'Напр. «12 місяців від виробника». Лише реальна гарантія.',
    { maxLength: WARRANTY_LIMIT },
  ],
  [
    'ship_cutoff',
    'Відправка в день замовлення до',
    'Напр. 16:00 — на сторінці буде «Відправимо сьогодні, якщо замовите до 16:00».',
    { maxLength: 5, placeholder: '16:00' },
  ],
  [
    'meta_pixel_id',
    'ID пікселя Meta',
    'Цифри з Events Manager. Потрібен, щоб реклама бачила замовлення з лендинга.',
    { inputMode: 'numeric' },
  ],
]

export function SellerSettingsPanel({ initial, onSaved }: { initial: AdSettingsRecord; onSaved: () => void }) {
  // `initial` serves until the settings query has data of its own.
  const { form, change, save, isBusy, error, forgetFailure } = useAdSettingsForm(useAdSettings().data ?? initial)
  const [isSaved, setSaved] = useState(false)

  async function handleSubmit(event: FormEvent) {
    // Without this the browser would send the form itself and reload the page.
    event.preventDefault()
    // The preview stays when another tab takes this one's place.
    setSaved(await save({}, (settings) => saveAdSettings(settings).then(onSaved)))
  }
  // Any edit clears both the saved mark and the last failure, since each spoke of the text before
  // it.
  function handleType(key: keyof AdSettingsRecord, text: string) {
    change({ [key]: text })
    setSaved(false)
    forgetFailure()
  }

  return (
    <form className="le-stack" onSubmit={handleSubmit}>
      <h2 className="ah-title">Налаштування продавця</h2>
      <p className="ah-hint">
        Спільні для всіх ваших лендингів. Порожні поля на сторінці не показуються — нічого не вигадуємо за вас.
      </p>
      {FIELDS.map(([key, label, hint, input]) => (
        <EditorField
          key={key}
          label={label}
          hint={hint}
          right={key === 'warranty_text' && <Counter count={form[key].length} max={WARRANTY_LIMIT} />}
        >
          {(id) => (
            <input
              {...input}
              id={id}
              className="ah-input"
              value={form[key]}
              onChange={({ target }) => handleType(key, target.value)}
            />
          )}
        </EditorField>
      ))}
      <div className="le-wrap">
        <Button size="lg" type="submit" kind="primary" icon={Check} isBusy={isBusy}>
          Зберегти
        </Button>
        <span role="status" data-ink={error ? 'bad' : 'good'}>
          {error ?? (isSaved && 'Збережено')}
        </span>
      </div>
    </form>
  )
}
