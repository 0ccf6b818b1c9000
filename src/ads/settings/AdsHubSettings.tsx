/*
 * Shows the ads settings tab: the domain panel, a form for the pixel and the landing details, the
 * accent picker and a legend of moderation verdicts. The saved record is read first and seeds a
 * form hook, which holds the edits until the button at the bottom saves them together. The accent
 * picker works outside that form: its choice applies at once and doesn't wait for the save button.
 */
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '../AdsControls'
import { type AdSettingsRecord, EMPTY_AD_SETTINGS, SHIP_CUTOFF_OPTIONS, WARRANTY_LIMIT } from '../adProject'
import { Field, Figure, Panel, ReadState } from '../hub/parts'
import type { TabProps } from '../hub/tabs'
import { useAdSettings, useAdSettingsForm } from '../projectData'
import { AccentPicker } from './AccentPicker'
import { DomainPanel } from './DomainPanel'
import './settings.css'

export default function AdsHubSettings({ toast }: TabProps) {
  const read = useAdSettings()
  // Called before the early return below because React hooks must run in the same order on each
  // render. Until the record arrives the form gets the empty settings, so it always has a full set
  // of fields.
  const { form, change, save, isBusy, error } = useAdSettingsForm(read.data ?? EMPTY_AD_SETTINGS)
  // From here on read.data is present. The cutoff select needs that: it adds the saved ship_cutoff
  // to the standard options, so a stored time outside the list can still be shown as selected, and
  // the Set keeps a listed time from appearing twice.
  if (!read.data) return <ReadState read={read} />

  // Makes the shared props of one form field. The name both picks the value and keys the change,
  // so typing 123 in the pixel field calls change({ meta_pixel_id: '123' }).
  const control = (name: keyof AdSettingsRecord) => ({
    className: 'ah-input',
    value: form[name],
    // The event is typed by shape alone, which lets the same props go on an input and on a select.
    onChange: ({ target }: { target: { value: string } }) => change({ [name]: target.value }),
  })
  // The toast appears only if save resolves to something truthy. A failure is left to the hook's
  // error, shown in the note above the button.
  const handleSave = async () => (await save()) && toast('Збережено')

  return (
    <div className="ah-stack ah-settings">
      <DomainPanel />
      <Panel
        label="[ 02 / ПІКСЕЛЬ ]"
        title="Піксель Meta"
        hint="ID пікселя з вашого Events Manager — лише цифри. Лендинги надсилатимуть у нього перегляди і замовлення."
      >
        <Field label="ID пікселя">
          <input {...control('meta_pixel_id')} inputMode="numeric" placeholder="наприклад, 123456789012345" />
        </Field>
      </Panel>
      <Panel
        label="[ 03 / ЛЕНДИНГ ]"
        title="Що бачить покупець"
        hint="Підставляються в усі ваші лендинги. Порожнє поле — рядок на лендингу не показується."
      >
        <div className="ah-columns">
          <Field label="Телефон на лендингу">
            <input {...control('landing_phone')} inputMode="tel" placeholder="+380XXXXXXXXX" />
          </Field>
          <Field label="Відправка до">
            <select {...control('ship_cutoff')}>
              {[...new Set([...SHIP_CUTOFF_OPTIONS, read.data.ship_cutoff])].map((time) => (
                <option key={time} value={time}>
                  {time ? `${time} — того ж дня` : 'не показувати'}
                </option>
              ))}
            </select>
          </Field>
        </div>
        <Field label="Гарантія" note={`${form.warranty_text.length}/${WARRANTY_LIMIT}`}>
          <input
            {...control('warranty_text')}
            maxLength={WARRANTY_LIMIT}
            placeholder="14 днів на повернення · 12 місяців гарантії"
          />
        </Field>
      </Panel>
      <AccentPicker />
      <Panel
        label="[ 05 / МОДЕРАЦІЯ ]"
        title="Перевірка товарів"
        hint="Kordyx перевіряє назву, категорію і опис товару за правилами реклами Meta ще до запуску. Вердикт видно у вкладці «Товари»."
      >
        <Figure ink="good" note="Можна рекламувати.">
          Дозволено
        </Figure>
        <Figure ink="warn" note="Можна, але тексти без обіцянок здоровʼя і результату (вітаміни, косметика, масажери).">
          Обмежено
        </Figure>
        <Figure
          ink="bad"
          note="Meta відхилить оголошення і може обмежити акаунт (зброя, вейпи, алкоголь, ліки, 18+, репліки брендів)."
        >
          Заборонено
        </Figure>
      </Panel>
      <ErrorNote error={error} />
      <Button size="lg" kind="primary" isBusy={isBusy} onClick={handleSave}>
        Зберегти
      </Button>
    </div>
  )
}
