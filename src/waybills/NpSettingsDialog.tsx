import { Building2, Check, LoaderCircle, MapPin, Phone, User } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { errorText, ofShop, readOnce, useRead } from '@/core/api'
import { CARRIER_ICONS, defaultParcelDims } from '@/core/delivery'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ChosenPlace, DirectorySearch } from './DirectorySearch'
import { useNpBranches, useNpCities } from './npDirectory'
import type { NpSenderSettings } from './npSender'
import { contactChoice, contactName, distinctContacts, type NpContact } from './npSettings/contacts'
import { NpSenderPointsEditor } from './npSettings/NpSenderPointsEditor'
import { NpWizardStep } from './npSettings/NpWizardStep'
import { type SaveSender, useSenderSettings } from './npSettings/useSenderSettings'
import { ParcelSizePicker } from './ParcelSizePicker'
import { withComma } from './sizes'
import './waybills.css'
import './npSettings/NpSettingsDialog.css'

interface Props {
  /** Without one, the shop chosen in the workspace. */
  shopId?: number
  onClose: () => void
}

const NpLogo = ({ size }: { size?: number }) => (
  <img src={CARRIER_ICONS.NP.src} alt={CARRIER_ICONS.NP.alt} width={size} height={size} />
)

/** Who sends a ФОП's Nova Poshta parcels, from where, and what is usual for them. */
export default function NpSettingsDialog({ shopId, onClose }: Props) {
  const [isOpen, setOpen] = useState(true)
  const close = () => {
    setOpen(false)
    setTimeout(onClose, 220)
  }
  return (
    <LiquidGlassModal open={isOpen} onClose={close} maxWidth={920} zIndex={2100}>
      <LGHeader
        icon={NpLogo}
        accent="none"
        title="Нова Пошта"
        subtitle="Налаштування відправника для ТТН"
        onClose={close}
      />
      <Wizard shopId={shopId} onClose={close} />
    </LiquidGlassModal>
  )
}

const isComplete = (settings: NpSenderSettings) =>
  Boolean(
    settings.sender_ref && settings.sender_city_ref && settings.sender_warehouse_ref && settings.sender_contact_ref,
  )
function firstMissing(settings: NpSenderSettings): string | null {
  if (!settings.sender_ref) return 'Оберіть відправника (Крок 1)'
  if (!settings.sender_city_ref || !settings.sender_warehouse_ref) return 'Оберіть місто й відділення відправлення'
  return settings.sender_contact_ref ? null : 'Оберіть контактну особу (Крок 4)'
}

function Wizard({ shopId, onClose }: Props) {
  const { settings, loadError, reload, isSaving, problem, save } = useSenderSettings(shopId)
  const missing = settings && firstMissing(settings)
  const { sender_ref, sender_city_ref, sender_warehouse_ref, sender_contact_ref } = settings ?? {}
  const part = { settings: settings ?? {}, save, shopId }
  return (
    <>
      <div className="lg-body nps">
        <p className="wb-warning">
          <b>Обов'язково обери відправника (Крок 1) і контактну особу (Крок 4)</b> — без них ТТН не випишеться. Заповни
          всі 4 кроки й натисни «Готово».
        </p>
        <div className="nps-test">
          <ConnectionTest shopId={shopId} />
          {settings && isComplete(settings) && (
            <span className="nps-ready">
              <Check size={14} aria-hidden="true" />
              Готово · {settings.sender_city_name}, {settings.sender_warehouse_name}
            </span>
          )}
        </div>
        {loadError && (
          <p className="wb-problem" role="alert">
            Не вдалося прочитати налаштування. {errorText(loadError)}{' '}
            <button type="button" className="wb-link" onClick={reload}>
              Спробувати ще раз
            </button>
          </p>
        )}
        {/* Choices made over settings that were never read would wipe them out. */}
        {!loadError && (
          <fieldset className="nps-grid" disabled={!settings} aria-busy={!settings}>
            <NpWizardStep
              step={1}
              icon={Building2}
              title="Відправник"
              done={Boolean(sender_ref)}
              active={Boolean(settings && !sender_ref)}
            >
              <Senders {...part} />
            </NpWizardStep>
            <NpWizardStep
              step={2}
              icon={MapPin}
              title="Місто відправлення"
              done={Boolean(sender_city_ref)}
              active={Boolean(sender_ref && !sender_city_ref)}
            >
              <City {...part} />
            </NpWizardStep>
            <NpWizardStep
              step={3}
              icon={MapPin}
              title="Відділення / поштомат"
              done={Boolean(sender_warehouse_ref)}
              active={Boolean(sender_ref && sender_city_ref && !sender_warehouse_ref)}
            >
              <Branch {...part} />
            </NpWizardStep>
            {settings?.sender_warehouse_ref && <NpSenderPointsEditor {...part} />}
            <NpWizardStep
              step={4}
              icon={User}
              title="Контактна особа"
              done={Boolean(sender_contact_ref)}
              active={Boolean(sender_ref && !sender_contact_ref)}
            >
              <Contacts {...part} />
            </NpWizardStep>
            <Cutoff {...part} />
            <UsualParcelBox {...part} />
          </fieldset>
        )}
      </div>
      <footer className="nps-foot">
        <div className="nps-said">
          {problem && (
            <p className="nps-unsaved" role="alert">
              Не збережено: {problem}
            </p>
          )}
          {!problem && missing && <p role="alert">{missing} — без цього ТТН не випишеться</p>}
          {!problem && !missing && isSaving && <p className="nps-saving">Зберігаю…</p>}
        </div>
        <button type="button" className="lg-btn primary" onClick={onClose}>
          Готово
        </button>
      </footer>
    </>
  )
}

export interface SenderPartProps {
  settings: NpSenderSettings
  save: SaveSender
  shopId: number | undefined
}

function ConnectionTest({ shopId }: Pick<Props, 'shopId'>) {
  const [isTesting, setTesting] = useState(false)
  const [result, setResult] = useState<{ ok: boolean; text: string } | null>(null)
  async function handleTest() {
    if (isTesting) return
    setTesting(true)
    setResult(null)
    try {
      const { senders_count } = await readOnce<{ senders_count: number }>('/api/np/test', { headers: ofShop(shopId) })
      setResult({ ok: true, text: `Знайдено відправників: ${senders_count}` })
    } catch (problem) {
      setResult({ ok: false, text: errorText(problem, 'помилка') })
    } finally {
      setTesting(false)
    }
  }
  return (
    <>
      <button type="button" className="kx-btn" disabled={isTesting} onClick={handleTest}>
        {isTesting && <LoaderCircle size={14} className="nps-turning" aria-hidden="true" />}
        {isTesting ? 'Перевіряю…' : 'Перевірити підключення'}
      </button>
      {result && (
        <span className="nps-result" data-ok={result.ok || undefined} role="status">
          {result.ok && <Check size={14} aria-hidden="true" />}
          {result.text}
        </span>
      )}
    </>
  )
}

const Loading = () => (
  <p className="nps-loading" role="status">
    <LoaderCircle size={14} className="nps-turning" aria-hidden="true" />
    Завантажую…
  </p>
)

interface NpSenderRecord {
  Ref: string
  Description: string
  OwnershipFormDescription?: string
  EDRPOU?: string
}
function Senders({ settings, save, shopId }: SenderPartProps) {
  const { data, error, mutate } = useRead<{ items?: NpSenderRecord[] }>('/api/np/senders', { shopId })
  if (!data) return error ? <ListProblem error={error} retry={() => void mutate()} /> : <Loading />
  return (
    <div className="nps-list">
      {data.items?.map(({ Ref, Description, OwnershipFormDescription, EDRPOU }) => (
        <button
          key={Ref}
          type="button"
          aria-pressed={Ref === settings.sender_ref}
          onClick={() => save({ sender_ref: Ref, sender_name: Description })}
        >
          <span>
            <b>{Description}</b>
            <small className="kx-mono">
              {OwnershipFormDescription} · ЄДРПОУ {EDRPOU || '—'}
            </small>
          </span>
          {Ref === settings.sender_ref && <Check size={16} aria-hidden="true" />}
        </button>
      ))}
    </div>
  )
}

function ListProblem({ error, retry }: { error: unknown; retry: () => void }) {
  return (
    <p className="wb-problem" role="alert">
      {errorText(error)}{' '}
      <button type="button" className="wb-link" onClick={retry}>
        Ще раз
      </button>
    </p>
  )
}

function City({ settings, save, shopId }: SenderPartProps) {
  const [text, setText] = useState('')
  const cities = useNpCities(text, !settings.sender_city_ref, shopId)
  const label = 'Місто відправлення'
  const noBranch = { sender_warehouse_ref: null, sender_warehouse_name: null }
  if (settings.sender_city_ref)
    return (
      <ChosenPlace
        label={label}
        isBare
        name={settings.sender_city_name ?? ''}
        onChange={() => save({ sender_city_ref: null, sender_city_name: null, ...noBranch })}
      />
    )
  return (
    <DirectorySearch
      {...cities}
      label={label}
      isBare
      placeholder="Київ, Львів, Стрий…"
      text={text}
      onText={setText}
      most={15}
      rowOf={({ Description, AreaDescription }) => ({
        text: Description,
        after: AreaDescription && `· ${AreaDescription}`,
      })}
      onPick={({ Ref, Description }) => {
        save({ sender_city_ref: Ref, sender_city_name: Description, ...noBranch })
        setText('')
      }}
    />
  )
}

function Branch({ settings, save, shopId }: SenderPartProps) {
  const [text, setText] = useState('')
  const branches = useNpBranches(settings.sender_warehouse_ref ? null : settings.sender_city_ref, text, shopId)
  const label = 'Відділення / поштомат'
  if (settings.sender_warehouse_ref)
    return (
      <ChosenPlace
        label={label}
        isBare
        name={settings.sender_warehouse_name ?? ''}
        onChange={() => save({ sender_warehouse_ref: null, sender_warehouse_name: null })}
      />
    )
  return (
    <DirectorySearch
      {...branches}
      label={label}
      isBare
      placeholder="№ відділення або частина адреси"
      text={text}
      onText={setText}
      most={20}
      rowOf={({ Description }) => ({ text: Description })}
      onPick={({ Ref, Description }) => save({ sender_warehouse_ref: Ref, sender_warehouse_name: Description })}
    />
  )
}

function Contacts({ settings, save, shopId }: SenderPartProps) {
  const { sender_ref, sender_contact_ref } = settings
  const address = sender_ref ? `/api/np/sender/${encodeURIComponent(sender_ref)}/contacts` : null
  const { data, error, mutate } = useRead<{ items?: NpContact[] }>(address, { shopId })
  const people = distinctContacts(data?.items ?? [], sender_contact_ref)
  const only = !sender_contact_ref && people.length === 1 ? people[0] : undefined
  const tried = useRef('')
  useEffect(() => {
    // Once: a refusal must not start it all over again.
    if (!only || tried.current === only.Ref) return
    tried.current = only.Ref
    save(contactChoice(only))
  })
  if (!data) return error ? <ListProblem error={error} retry={() => void mutate()} /> : <Loading />
  return (
    <>
      {!sender_contact_ref && people.length > 1 && (
        <p className="nps-hint">Натисніть на контактну особу, щоб обрати її</p>
      )}
      <div className="nps-list">
        {people.map((person) => (
          <button
            key={person.Ref}
            type="button"
            aria-pressed={person.Ref === sender_contact_ref}
            onClick={() => save(contactChoice(person))}
          >
            <span>
              <b>{contactName(person)}</b>
              <small>
                <Phone size={11} aria-hidden="true" /> {person.Phones}
              </small>
            </span>
            {person.Ref === sender_contact_ref && <Check size={16} aria-hidden="true" />}
          </button>
        ))}
      </div>
    </>
  )
}

const CUTOFFS = ['12:00', '14:00', '16:00', '18:00'].map((time) => [time, time] as const)
function Cutoff({ settings: { send_cutoff }, save }: SenderPartProps) {
  return (
    <section className="nps-box" aria-label="До котрої відвозите посилки">
      <h3>До котрої відвозите посилки</h3>
      <GlassSeg
        size="sm"
        ariaLabel="До котрої відвозите посилки"
        options={[['', 'Без обмеження'], ...CUTOFFS]}
        value={send_cutoff ?? ''}
        onChange={(time) => save({ send_cutoff: time || null })}
      />
      <p className="wb-hint">
        {send_cutoff
          ? `ТТН, створені після ${send_cutoff}, отримають дату відправлення на завтра — покупець бачить справжній день відправки.`
          : 'Якщо оберете час, ТТН після нього створюватимуться з датою відправлення на завтра.'}
      </p>
    </section>
  )
}

const WEIGHTS = ['0.1', '0.3', '0.5', '1', '2'].map((kg) => [kg, withComma(kg)] as const)
function UsualParcelBox({ settings, save }: SenderPartProps) {
  const weight = settings.default_weight ? String(settings.default_weight) : ''
  return (
    <section className="nps-box" aria-label="Посилка за замовчуванням">
      <h3>Посилка за замовчуванням</h3>
      <div className="kx-field">
        <span className="lg-label lg-label--soft">Фактична вага, кг</span>
        <GlassSeg
          size="sm"
          ariaLabel="Фактична вага, кг"
          options={[['', 'Стандарт'], ...WEIGHTS]}
          value={weight}
          onChange={(kg) => save({ default_weight: kg || null })}
        />
      </div>
      <div className="kx-field">
        <span className="lg-label lg-label--soft">Об'ємна вага, кг</span>
        <ParcelSizePicker
          dims={defaultParcelDims(settings)}
          onChange={([default_length, default_width, default_height]) =>
            save({ default_length, default_width, default_height })
          }
        />
      </div>
      <p className="wb-hint">
        {weight
          ? `Усі ТТН виписуються з вагою ${withComma(weight)} кг і цими габаритами; у вікні ТТН можна змінити для окремого замовлення.`
          : 'Без вибору: 0,5 кг для ТТН з Kordyx і 1 кг для ТТН Розетки. Габарити застосовуються до всіх ТТН.'}
      </p>
    </section>
  )
}
