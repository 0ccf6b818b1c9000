import { Check, Printer } from 'lucide-react'
import { useEffect, useState } from 'react'
import { errorText } from '@/core/api'
import { useShops } from '@/core/shop'
import { readText, writeText } from '@/core/storage'
import type { OrderDetail } from '@/orders/order'
import { BrandLogo } from '@/ui_kit/BrandLogo'
import { CheckLine } from '@/ui_kit/CheckLine'
import { TextField } from '@/ui_kit/Field'
import { LGToggle } from '@/ui_kit/LGToggle'
import { GradientSpinner } from '@/ui_kit/spinners'
import type { RozetkaCarrier } from '../carrierParts'
import { useFormDraft } from '../formDraft'
import { Problem } from '../Problem'
import type { WaybillFormProps } from '../WaybillForm'
import { WaybillModal } from '../WaybillModal'
import { type OrderParcelRecord, saveAlwaysInsure, useOrderParcel, useRzdSettings } from '../waybillData'
import { isSumClear, MEASURES, payment, type RzdForm, rzdRequest, senderOf, startForm, usualMeasures } from './form'
import { printRzdLabel } from './printRzdLabel'
import { RzdNumberField } from './RzdNumberField'
import {
  createRzdWaybill,
  isPending,
  type RzdProgress,
  showProgressOf,
  showRzdProblem,
  useRzdProgress,
  WAIT_S,
} from './rzdProgress'
import '../waybills.css'
import './rozetka.css'

const RzdLogo = () => <BrandLogo brand="rozetka-delivery" size={26} radius={7} />

/** A waybill of Rozetka's own delivery, or of Meest through Rozetka. Its number comes some time after the request. */
export default function RozetkaDeliveryDialog({ order: latest, form, onClose }: WaybillFormProps) {
  const [order] = useState(latest)
  const carrier: RozetkaCarrier = form === 'meest_by_rozetka' ? 4 : 1
  const progress = useRzdProgress(order.id)
  useEffect(() => showProgressOf(order.id), [order.id])
  return (
    <WaybillModal
      icon={RzdLogo}
      title={`Створити ТТН ${carrier === 4 ? 'Meest (через Розетку)' : 'ROZETKA Delivery'}`}
      subtitle={`Замовлення #${order.order_id || order.id}`}
      onClose={onClose}
    >
      {(close) =>
        progress?.phase === 'done' ? (
          <Done order={order} {...progress} onClose={close} />
        ) : (
          <Form order={order} carrier={carrier} progress={progress} onClose={close} />
        )
      }
    </WaybillModal>
  )
}

interface FormProps {
  order: OrderDetail
  carrier: RozetkaCarrier
  progress: RzdProgress | undefined
  onClose: () => void
}
function Form({ order, carrier, progress, onClose }: FormProps) {
  const [form, change] = useFormDraft(order.id, () => startForm(order))
  const settings = useRzdSettings(order.shop_id)
  const sender = senderOf(settings.data)
  const parcel = useFirstParcel(order)
  const measures = usualMeasures(parcel)
  const insurance = useInsurance(order.shop_id, form, change)

  const phase = progress?.phase
  const isRunning = phase === 'submitting' || phase === 'waiting'
  const isIdle = !isRunning && phase !== 'accepted'

  async function handleCreate() {
    if (!settings.data) return showRzdProblem(order.id, 'Зачекай 1-2 секунди — завантажуються налаштування відправника')
    if (!sender)
      return showRzdProblem(
        order.id,
        'Не знайдено налаштувань відправника. Перевір кабінет Rozetka Delivery → Налаштування відправника',
      )
    const request = rzdRequest({ form, order, sender, measures, isInsured: insurance.isOn, carrier })
    const isAsked = await createRzdWaybill(order.id, request)
    if (!isAsked) onClose()
  }

  return (
    <>
      <div className="lg-body wb-form">
        <Sender settings={settings} />
        <fieldset className="rzd-group" disabled={!isIdle}>
          <legend>Габарити посилки</legend>
          <div className="wb-row">
            {MEASURES.map((name) => (
              <RzdNumberField
                key={name}
                label={MEASURE_LABELS[name]}
                step={name === 'weight' ? 0.1 : 1}
                value={form[name] ?? measures[name]}
                setValue={(text) => change({ [name]: text })}
              />
            ))}
          </div>
          {parcel && (
            <p className="wb-hint">
              Вага й габарити — з товарів на Складі (загальна вага, розміри найбільшого товару). Можна змінити.
            </p>
          )}
        </fieldset>
        <fieldset className="rzd-group" disabled={!isIdle}>
          <div>
            <CheckLine checked={form.isPaid} onChange={(isPaid) => change({ isPaid })}>
              Замовлення оплачене повністю
            </CheckLine>
            <p className="wb-hint rzd-under">{PAYMENT_HINTS[payment(order)]}</p>
          </div>
          <div>
            <CheckLine checked={insurance.isOn} onChange={insurance.handleTick}>
              Застрахувати посилку (покриття воєнних ризиків)
            </CheckLine>
            {insurance.shop && <AlwaysInsure {...insurance} />}
          </div>
          <div className="rzd-sums">
            {insurance.isOn && (
              <div className="kx-field">
                <TextField
                  label="Оголошена вартість (₴)"
                  inputMode="decimal"
                  value={form.declared}
                  onChange={(declared) => change({ declared })}
                />
                <p className="wb-hint">За замовчуванням сума замовлення. Вартість покриття рахує ROZETKA Delivery.</p>
              </div>
            )}
            {!form.isPaid && (
              <div className="kx-field">
                <TextField
                  label="Сума накладеного платежу (₴)"
                  inputMode="decimal"
                  value={form.collected}
                  onChange={(collected) => change({ collected })}
                  problem={isSumClear(form) ? null : 'Вкажіть суму в гривнях'}
                />
                <p className="wb-hint">+ комісія 15₴ + 1,5% за оплату на точці</p>
              </div>
            )}
          </div>
        </fieldset>
        {isIdle && (
          <p className="wb-hint">
            Розетка генерує номер ТТН з затримкою <b>10-30 секунд</b>. Я зачекаю поки він буде готовий і покажу його —
            не закривай вікно.
          </p>
        )}
        <Progress progress={progress} />
        <Problem>{progress?.phase === 'failed' && progress.problem}</Problem>
      </div>
      <footer className="wb-foot">
        <button
          type="button"
          className="lg-btn"
          disabled={phase === 'submitting'}
          title={phase === 'submitting' ? 'Зачекай поки відправиться заявка' : undefined}
          onClick={onClose}
        >
          {phase === 'submitting' ? 'Зачекай…' : isIdle ? 'Скасувати' : 'Закрити'}
        </button>
        {(isIdle || phase === 'submitting') && (
          <button
            type="button"
            className="lg-btn primary"
            disabled={!settings.data || isPending(progress) || !isSumClear(form)}
            title={settings.data ? undefined : 'Завантажую налаштування відправника…'}
            onClick={handleCreate}
          >
            {(settings.isLoading || phase === 'submitting') && <GradientSpinner size="sm" />}
            {!settings.data ? 'Підготовка…' : phase === 'submitting' ? 'Створюю…' : 'Створити ТТН'}
          </button>
        )}
      </footer>
    </>
  )
}

const MEASURE_LABELS = { weight: 'Вага (кг)', length: 'Довж (см)', width: 'Шир (см)', height: 'Висота (см)' }
const PAYMENT_HINTS = {
  collected: 'Післяплата — накладений платіж виставлено на суму замовлення.',
  transfer: 'Оплата на рахунок — відмітьте «оплачено», лише коли кошти вже надійшли.',
  online: 'Оплата онлайн — товар оплачено, накладений платіж не потрібен.',
}

/** The first answer fills the form; later ones must not change what somebody has checked already. */
function useFirstParcel(order: OrderDetail): OrderParcelRecord['parcel'] {
  const { data, isValidating } = useOrderParcel(order)
  const [first, setFirst] = useState<OrderParcelRecord['parcel']>(null)
  if (!first && data?.parcel && !isValidating) setFirst(data.parcel)
  return first ?? data?.parcel ?? null
}

function useInsurance(shopId: number, form: RzdForm, change: (changed: Partial<RzdForm>) => void) {
  const { shops } = useShops()
  const shop = shops?.find(({ id }) => id === shopId)
  const [isSaving, setSaving] = useState(false)
  const isAlways = shop?.rzd_always_insure ?? false
  const isOn = form.isInsured ?? (isAlways || readText('kx_rzd_insurance') === '1')
  return {
    shop,
    isOn,
    isAlways,
    handleTick(isInsured: boolean) {
      change({ isInsured })
      if (!isAlways) writeText('kx_rzd_insurance', isInsured ? '1' : '0')
    },
    async handleAlways() {
      if (isSaving) return
      setSaving(true)
      try {
        await saveAlwaysInsure(shopId, !isAlways)
        change({ isInsured: isAlways ? isOn : null })
      } catch {
        // The switch still shows how it is.
      } finally {
        setSaving(false)
      }
    },
  }
}

const AlwaysInsure = ({
  isAlways,
  handleAlways,
}: Pick<ReturnType<typeof useInsurance>, 'isAlways' | 'handleAlways'>) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the switch inside is its control
  <label
    className="rzd-always"
    title={
      isAlways
        ? 'Галочка ставиться сама в кожній ТТН ROZETKA Delivery цього ФОПа. Натисніть, щоб вимкнути.'
        : 'Ставити галочку страхування самостійно в кожній новій ТТН цього ФОПа'
    }
  >
    <LGToggle on={isAlways} onChange={handleAlways} ariaLabel="Завжди страхувати" />
    Завжди страхувати
  </label>
)

function Sender({ settings }: { settings: ReturnType<typeof useRzdSettings> }) {
  const sender = senderOf(settings.data)
  if (settings.error && !settings.data)
    return (
      <div className="wb-warning">
        Не вдалось підтягнути відправника ({errorText(settings.error).slice(0, 140)}). Backend або токен не налаштовані
        — створення TTN все одно спробуй, сервер сам відмовить з конкретною причиною.{' '}
        <button type="button" className="wb-link" onClick={() => settings.mutate()}>
          Спробувати ще раз
        </button>
      </div>
    )
  if (sender)
    return (
      <div className="rzd-box">
        <span>
          <small>Відправник</small>
          <b>{sender.name}</b>
          <small>{[sender.city, sender.address].filter(Boolean).join(' · ')}</small>
        </span>
      </div>
    )
  if (!settings.data)
    return (
      <div className="rzd-box">
        <span>
          <small>Завантажую налаштування відправника…</small>
        </span>
      </div>
    )
  if (settings.data.success) return null
  return (
    <div className="wb-warning">
      Не знайдено передзаповнення відправника. Зайди у Rozetka cabinet → Доставка → ROZETKA Delivery → Налаштування і
      збережи відправника один раз.
    </div>
  )
}

/** On a phone the form is longer than the screen. */
const bringIntoView = (panel: HTMLElement | null) => panel?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })

function Progress({ progress }: { progress: RzdProgress | undefined }) {
  if (progress?.phase === 'submitting')
    return (
      <div className="rzd-progress" role="status" ref={bringIntoView}>
        <GradientSpinner />
        <b>Передаю заявку в Розетку…</b>
        <span>Відправляю запит на створення TTN</span>
      </div>
    )
  if (progress?.phase === 'waiting') return <Waiting since={progress.since} />
  if (progress?.phase === 'accepted')
    return (
      <div className="rzd-progress" data-accepted role="status" ref={bringIntoView}>
        <Check aria-hidden="true" />
        <b>Заявку прийнято</b>
        <span>
          Розетка ще обробляє запит. Номер ТТН з'явиться в картці замовлення через <b>1-5 хвилин</b>. Можна закрити це
          вікно.
        </span>
      </div>
    )
  return null
}

function Waiting({ since }: { since: number }) {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1_000)
    return () => clearInterval(timer)
  }, [])
  const seconds = Math.min(WAIT_S, Math.max(0, Math.floor((now - since) / 1_000)))
  return (
    <div className="rzd-progress" ref={bringIntoView}>
      <GradientSpinner />
      <b role="status">Розетка готує номер ТТН…</b>
      <span className="kx-tnum">
        Чекаю поки Розетка згенерує номер · {seconds}с / {WAIT_S}с
      </span>
      <i style={{ transform: `scaleX(${seconds / WAIT_S})` }} />
    </div>
  )
}

interface DoneProps {
  order: OrderDetail
  ttn: string
  note?: string
  onClose: () => void
}
function Done({ order, ttn, note, onClose }: DoneProps) {
  const [problem, setProblem] = useState('')
  return (
    <div className="lg-body">
      <div className="rzd-done" role="status">
        <Check size={34} aria-hidden="true" />
        <b>ТТН створено</b>
        <output className="kx-mono">{ttn}</output>
        {note && <p className="wb-hint">{note}</p>}
        <div className="wb-buttons">
          <button
            type="button"
            className="lg-btn"
            disabled={!order.shop_id}
            onClick={() => {
              setProblem('')
              printRzdLabel(ttn, order.shop_id, { title: ttn, name: `rz-${ttn}.pdf` }, (text) =>
                setProblem(`Друк: ${text}`),
              )
            }}
          >
            <Printer size={16} aria-hidden="true" /> Друк наклейки
          </button>
          <button type="button" className="lg-btn primary" onClick={onClose}>
            Готово
          </button>
        </div>
      </div>
      <Problem>{problem}</Problem>
    </div>
  )
}
