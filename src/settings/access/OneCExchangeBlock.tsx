/*
 * Sets up the exchange with 1C: steps for the user, switches for what is exchanged, the price type
 * that supplies the cost, and a short log. There is no save button, as each control sends its own
 * change at once. The change goes through changeExchange, which updates the cached settings, and
 * the controls take their values from there. While a write runs, the whole fieldset is disabled,
 * so a second change can't start before the first has ended.
 */
import { useWrite } from '@/core/api/useWrite'
import { formatUtcDateTime } from '@/core/time'
import { CheckLine } from '@/ui_kit/CheckLine'
import { SelectField } from '@/ui_kit/Field'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { API_KEY_PREFIX, type OneCChoices, type OneCExchangeSettings } from '../records'
import { changeExchange, useExchange } from './accessData'
import { IntegratorField } from './copyFields'

/**
 * Each entry holds a field name, a label and a note. The name both reads the current value from
 * the settings and becomes the key of the change sent, so it must match a field in both; the
 * constant types let the compiler check that.
 */
const SWITCHES = [
  [
    'stock_enabled',
    'Залишки з 1С — у Склад Kordyx',
    'Якщо спільний склад увімкнено, нові кількості йдуть і на майданчики.',
  ],
  ['only_existing', 'Лише артикули, що вже є в Kordyx', 'Не додавати в Склад увесь каталог 1С.'],
  ['orders_enabled', 'Віддавати замовлення в 1С', ''],
] as const

export function OneCExchangeBlock() {
  const { data: settings, error, mutate } = useExchange()
  const { write, isBusy } = useWrite()
  // Without settings there is either a failed read, which offers a retry, or no answer yet, which
  // shows nothing. Everything below may rely on the settings being there.
  if (!settings)
    return (
      error && (
        <ReadProblem tone="negative" onRetry={mutate}>
          Не вдалося прочитати налаштування обміну з 1С.
        </ReadProblem>
      )
    )
  // Sends only the field that was changed: ticking the first switch posts stock_enabled as true
  // and leaves the others out.
  const change = (choice: Partial<OneCChoices>) => write(() => changeExchange(choice))
  // Reshaped into the value and label pairs that the select takes. With no price types the select
  // is disabled and its sole option says when they will appear; choosing the first option
  // otherwise sends null.
  const priceTypes = settings.price_types.map(({ id, name }) => [id, name] as const)
  return (
    <section className="settings-stack settings-box">
      <div>
        <h3>1С і BAS — без програміста</h3>
        <p className="settings-quiet">
          Стандартний «Обмін з сайтом» у УТ, BAS, УНФ, КУП, Бухгалтерії: залишки й собівартість з 1С — у Склад Kordyx,
          замовлення всіх майданчиків — у 1С.
        </p>
      </div>
      <ol className="access-steps">
        <li>Нижче створіть ключ «Читання і запис».</li>
        <li>
          У 1С відкрийте «Обмін з сайтом» (розділ «Синхронізація даних» або «Інтеграції») → створіть вузол обміну.
          Адреса сайту:
          <IntegratorField value={settings.url} />
        </li>
        <li>
          Користувач — ваш email, пароль — ключ <code>{API_KEY_PREFIX}…</code> Увімкніть вивантаження товарів і
          завантаження замовлень.
        </li>
      </ol>
      <fieldset className="settings-stack" disabled={isBusy}>
        {SWITCHES.map(([name, label, note]) => (
          <CheckLine key={name} checked={settings[name]} onChange={(isOn) => change({ [name]: isOn })}>
            {label} <span className="settings-quiet access-note">{note}</span>
          </CheckLine>
        ))}
        <SelectField
          label="Собівартість з типу ціни 1С"
          className="access-price-type"
          savesAtOnce
          disabled={priceTypes.length === 0}
          value={settings.cost_price_type ?? ''}
          options={[['', priceTypes.length > 0 ? 'Не брати' : 'Зʼявиться після першого обміну'], ...priceTypes]}
          onChange={(id) => change({ cost_price_type: id || null })}
        />
      </fieldset>
      <ExchangeLog {...settings} />
    </section>
  )
}

function ExchangeLog({ log, orders_exported, orders_in_1c }: OneCExchangeSettings) {
  // Hidden until there is a log entry or an exported order.
  if (log.length === 0 && orders_exported === 0) return null
  // Shows at most the first five log entries, in the order received.
  return (
    <div className="settings-quiet">
      {orders_exported > 0 && (
        <p>
          Замовлень передано в 1С: {orders_exported}
          {orders_in_1c > 0 && `, з них оформлено в 1С: ${orders_in_1c}`}
        </p>
      )}
      {log.slice(0, 5).map(({ at, ok, text }) => (
        <p key={at + text} className={ok ? undefined : 'settings-danger'}>
          {formatUtcDateTime(at)} · {text}
        </p>
      ))}
    </div>
  )
}
