import { Building2, Check, MapPin, User } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { showToast } from '@/core/events'
import { Button } from '@/ui_kit/Button'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { Note } from '@/ui_kit/Note'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { NpLogo } from './form/NpLogo'
import type { NpSenderSettings } from './npSender'
import { ConnectionTest } from './npSettings/ConnectionTest'
import { NpSenderPointsEditor } from './npSettings/NpSenderPointsEditor'
import { NpWizardStep } from './npSettings/NpWizardStep'
import { Branch, City, Contacts, Senders } from './npSettings/steps'
import { useSenderSettings } from './npSettings/useSenderSettings'
import { Cutoff, UsualParcelBox } from './npSettings/usual'
import './waybills.css'
import './npSettings/NpSettingsDialog.css'

interface Props {
  /** Without one, the shop chosen in the workspace. */
  shopId?: number
  onClose: () => void
}

/** Who sends a ФОП's Nova Poshta parcels, from where, and what is usual for them. */
export default function NpSettingsDialog({ shopId, onClose }: Props) {
  return (
    <Dialog
      icon={NpLogo}
      accent="none"
      title="Нова Пошта"
      subtitle="Налаштування відправника для ТТН"
      maxWidth={920}
      zIndex={2100}
      onClose={onClose}
    >
      {(close) => <Wizard shopId={shopId} onClose={close} />}
    </Dialog>
  )
}

const isComplete = (settings: NpSenderSettings) =>
  Boolean(
    settings.sender_ref && settings.sender_city_ref && settings.sender_warehouse_ref && settings.sender_contact_ref,
  )
function firstMissing(settings: NpSenderSettings): string | null {
  if (!settings.sender_ref) return 'Оберіть відправника (Крок 1)'
  if (!settings.sender_city_ref) return 'Оберіть місто й відділення відправлення'
  if (!settings.sender_warehouse_ref) return 'Оберіть відділення відправлення'
  return settings.sender_contact_ref ? null : 'Оберіть контактну особу (Крок 4)'
}

function Wizard({ shopId, onClose }: Props) {
  const { settings, loadError, reload, isSaving, problem, save, finish } = useSenderSettings(shopId)
  const [isFinishing, setFinishing] = useState(false)
  const missing = settings && firstMissing(settings)
  const { sender_ref, sender_city_ref, sender_warehouse_ref, sender_contact_ref } = settings ?? {}
  const part = { settings: settings ?? {}, save, shopId }
  return (
    <>
      <div className="lg-body nps">
        <Note tone="warning">
          <b>Обов'язково обери відправника (Крок 1) і контактну особу (Крок 4)</b> — без них ТТН не випишеться. Заповни
          всі 4 кроки й натисни «Готово».
        </Note>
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
          <ReadProblem tone="negative" onRetry={reload}>
            Не вдалося прочитати налаштування. {errorText(loadError)}
          </ReadProblem>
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
            {/* Last: it comes once a branch is chosen, and moves nothing there. */}
            {settings?.sender_warehouse_ref && <NpSenderPointsEditor {...part} />}
          </fieldset>
        )}
      </div>
      <DialogFooter>
        <div className="nps-said">
          {problem && (
            <p className="nps-unsaved" role="alert">
              Не збережено: {problem}
            </p>
          )}
          {!problem && missing && <p role="alert">{missing} — без цього ТТН не випишеться</p>}
          {!problem && !missing && isSaving && <p className="nps-saving">Зберігаю…</p>}
        </div>
        <Button
          size="lg"
          kind="primary"
          isBusy={isFinishing}
          busyLabel="Зберігаю…"
          onClick={async () => {
            setFinishing(true)
            if (await finish()) {
              if (!missing) showToast({ ok: true, text: 'Нову Пошту налаштовано: ТТН виписується із замовлення.' })
              onClose()
            }
            setFinishing(false)
          }}
        >
          Готово
        </Button>
      </DialogFooter>
    </>
  )
}
