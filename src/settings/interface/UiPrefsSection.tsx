/*
 * Shows the account-wide display choices as settings rows and saves each one as soon as it is
 * changed. `UiPrefsSection` waits for the stored prefs, then `PrefsRows` renders from them and
 * keeps no draft of its own. A change goes through `save` to `savePrefs`, which merges it into the
 * cached answer, and the rows redraw from that cache.
 */
import { useWrite } from '@/core/api/useWrite'
import type { UiPrefs } from '@/core/session'
import { playClickTick } from '@/core/sound'
import { kyivToday } from '@/core/time'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassDate } from '@/ui_kit/GlassDate'
import { Loaded } from '@/ui_kit/Loaded'
import { openList } from '@/ui_kit/openList'
import { SettingsRow } from '../SettingsRow'
import { savePrefs, useCustomStatuses, useUiPrefs } from './prefsData'
import { SettingsSegmented } from './SettingsSegmented'

/**
 * `as const` keeps each entry a readonly pair with a boolean key, which is the shape
 * `SettingsSegmented` takes.
 */
const KOPECKS = [
  [false, 'Без копійок'],
  [true, 'З копійками'],
] as const
const NUMBERING = [
  [false, 'Вимкнено'],
  [true, 'Увімкнено'],
] as const

/** The choices that the server keeps for the whole account. */
export function UiPrefsSection() {
  return <Loaded read={useUiPrefs()}>{(prefs) => <PrefsRows prefs={prefs} />}</Loaded>
}

function PrefsRows({ prefs }: { prefs: UiPrefs }) {
  // One write state serves all the rows: a save in any of them marks the whole fieldset busy, and
  // the note at the bottom shows its error.
  const { write, isBusy, error } = useWrite()
  // `change` carries just the field that was touched. With `{ kopecks: true }` the other prefs
  // keep their cached values, because `savePrefs` spreads the change over what is known.
  const save = (change: UiPrefs) => write(() => savePrefs(change))
  // For the dates and the tab list the tick follows a successful write. The segmented rows call
  // `save` directly, since `SettingsSegmented` has already ticked at the click and would otherwise
  // be heard twice.
  async function saveWithTick(change: UiPrefs) {
    if (await save(change)) playClickTick()
  }

  // Goes under the numbering row, and only while `order_numbers` is on. A missing date becomes an
  // empty string for the field, and the latest day offered is today in Kyiv.
  const numberingStart = (
    <div className="settings-wrap interface-since">
      Нумерувати замовлення з
      <GlassDate
        ariaLabel="Нумерувати з"
        value={prefs.order_numbers_since ?? ''}
        max={kyivToday()}
        onChange={(day) => saveWithTick({ order_numbers_since: day })}
      />
      <p className="settings-quiet">
        Виданий номер більше не змінюється. Змінити дату можна, поки номери ще не роздані.
      </p>
    </div>
  )
  // Clearing a pref sends `null`, not an empty string. The analytics button does so directly, and
  // the tab row turns the empty code of the first choice into `null`, while `waiting` goes out as
  // it is.
  return (
    <AccountFieldset isBusy={isBusy}>
      <SettingsRow
        label="Ціни з копійками"
        sub="Собівартість, ціни й суми показуються з копійками: 3,50 грн, а не 4 грн"
      >
        <SettingsSegmented
          label="Ціни з копійками"
          value={Boolean(prefs.kopecks)}
          options={KOPECKS}
          onChange={(kopecks) => save({ kopecks })}
        />
      </SettingsRow>
      <SettingsRow
        label="Власна нумерація замовлень"
        sub="Замовлення отримують номери №1, №2, №3… у порядку надходження — у списку, картці, списку для комірника й у накладній Нової Пошти. Номер майданчика лишається поруч і шукається як раніше."
        below={prefs.order_numbers && numberingStart}
      >
        <SettingsSegmented
          label="Власна нумерація замовлень"
          value={Boolean(prefs.order_numbers)}
          options={NUMBERING}
          onChange={(order_numbers) => save({ order_numbers })}
        />
      </SettingsRow>
      <SettingsRow
        label="Рахувати аналітику з дати"
        sub="Огляд, Фінанси й аналітика не беруть замовлень до цієї дати — наприклад, старих, до переходу в Kordyx. Самі замовлення лишаються в списку. Ліміт єдиного податку й облік доходів рахуються за весь рік."
      >
        <GlassDate
          ariaLabel="Рахувати аналітику з"
          value={prefs.analytics_since ?? ''}
          max={kyivToday()}
          onChange={(day) => saveWithTick({ analytics_since: day })}
        />
        {prefs.analytics_since && (
          <Button size="lg" kind="ghost" onClick={() => saveWithTick({ analytics_since: null })}>
            Рахувати за весь час
          </Button>
        )}
      </SettingsRow>
      <SettingsRow
        label="Замовлення відкривати на вкладці"
        sub="Яку вкладку статусів показувати першою, коли відкриваєте «Замовлення»"
        last
      >
        <DefaultTabChoice
          value={prefs.orders_default_tab ?? ''}
          onChange={(tab) => saveWithTick({ orders_default_tab: tab || null })}
        />
      </SettingsRow>
      <ErrorNote error={error} />
    </AccountFieldset>
  )
}

function DefaultTabChoice({ value, onChange }: { value: string; onChange: (tab: string) => void }) {
  // Built anew on each render, so the `push` below never touches the cached statuses. Until those
  // are read the list has just the four fixed choices; a stored code outside them is added as a
  // fifth, or the select would have no option matching its value.
  const choices = [
    { code: '', name: 'Усі' },
    { code: 'waiting', name: 'Нові' },
    ...useCustomStatuses(),
    { code: 'received', name: 'Прийняті' },
    { code: 'completed', name: 'Виконані' },
  ]
  // The shop may have lost it since, or its own statuses can't be read.
  if (choices.every(({ code }) => code !== value)) choices.push({ code: value, name: 'Власний статус Prom' })
  return (
    <select
      className="lg-input interface-tab"
      aria-label="Замовлення відкривати на вкладці"
      value={value}
      onKeyDown={openList}
      onChange={({ target }) => onChange(target.value)}
    >
      {choices.map(({ code, name }) => (
        <option key={code} value={code}>
          {name}
        </option>
      ))}
    </select>
  )
}
