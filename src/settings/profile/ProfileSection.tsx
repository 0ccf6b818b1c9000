/*
 * Lets users edit their name and picture, and leads to the password form and the second factor.
 * The stored full name is split into two fields for editing and joined again for comparing and
 * saving. Edits live in a kept draft until the save succeeds. The password form opens in place,
 * while the second factor has its own section, reached through `navigate`.
 */
import { Check, KeyRound } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import type { SessionUser } from '@/core/session'
import type { SettingsSectionProps } from '@/core/shell'
import { useMayLeave } from '@/core/unsaved'
import { useKept } from '@/core/useKept'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Pill } from '@/ui_kit/Pill'
import { useMe } from '../meData'
import { SettingsRow } from '../SettingsRow'
import { LineInput, SectionForm } from '../sectionParts'
import { AvatarPicker } from './AvatarPicker'
import { PasswordChangeForm } from './PasswordChangeForm'
import { saveName } from './profileData'
import './profile.css'

export default function ProfileSection({ navigate }: SettingsSectionProps) {
  return <Loaded read={useMe()}>{(me) => <Profile me={me} onOpenSecurity={() => navigate('security')} />}</Loaded>
}

/**
 * The first word is the first name and the rest is the last name: `Anna Maria Koval` gives `Anna`
 * and `Maria Koval`. Runs of spaces shrink to one, and null gives two empty strings.
 */
function partsOf(fullName: string | null) {
  const [first = '', ...rest] = (fullName ?? '').trim().split(/\s+/)
  return { first, last: rest.join(' ') }
}
/**
 * The outer trim removes the joining space when one part is empty.
 */
const joinedName = ({ first, last }: ReturnType<typeof partsOf>) => `${first.trim()} ${last.trim()}`.trim()

function Profile({ me, onOpenSecurity }: { me: SessionUser; onOpenSecurity: () => void }) {
  const stored = partsOf(me.full_name)
  // The draft starts from the stored name and is kept under the key `own-name`.
  const [parts, setParts, dropParts] = useKept('own-name', stored)
  // Hiding the password form unmounts it and loses what was typed there, so the toggle below asks
  // this first.
  const mayLeave = useMayLeave()
  const [isPasswordOpen, setPasswordOpen] = useState(false)
  // While `done` lasts, the button stays enabled and says that the name is saved, unless the user
  // has already typed something new.
  const { write, isBusy, done, error } = useWrite({ doneMs: 1_800, otherwise: 'Помилка' })
  const name = joinedName(parts)
  // Compares joined names, so a trailing space, or a word moved from one field to the other,
  // doesn't count as a change.
  const isChanged = name !== joinedName(stored)
  // `Olena Koval` gives `OK`. Without a first name the email's first letter stands in, and without
  // an email a question mark.
  const initials = `${(parts.first.trim() || me.email || '?').charAt(0)}${parts.last.trim().charAt(0)}`.toUpperCase()

  const handleSave = () =>
    write(async () => {
      // The order matters: the draft is dropped only after the save went through, so a failed one
      // leaves the typed name in the fields.
      await saveName(name)
      dropParts(parts)
    })

  return (
    <div className="settings-stack">
      <div className="settings-item profile-head">
        <AvatarPicker me={me} initials={initials} />
        <div>
          <b>{name || 'Без імені'}</b>
          <p className="settings-quiet">{me.email}</p>
        </div>
      </div>
      <div>
        <SectionForm className="" data-kept onSubmit={handleSave}>
          <SettingsRow
            label="Імʼя та прізвище"
            sub="Так вас бачать менеджери команди і так до вас звертається Блимаш."
            below={<ErrorNote error={error} />}
          >
            <LineInput label="Імʼя" value={parts.first} onChange={(first) => setParts({ ...parts, first })} />
            <LineInput label="Прізвище" value={parts.last} onChange={(last) => setParts({ ...parts, last })} />
            <Button
              type="submit"
              size="lg"
              kind={isChanged ? 'primary' : undefined}
              disabled={isBusy || !(isChanged || done)}
            >
              {done && !isChanged && <Check size={14} />}
              {done && !isChanged ? 'Збережено' : 'Зберегти'}
            </Button>
          </SettingsRow>
        </SectionForm>
        <SettingsRow
          label="Пароль"
          sub={me.has_password ? 'Пароль для входу в акаунт.' : 'Пароль ще не встановлено.'}
          below={isPasswordOpen && <PasswordChangeForm />}
        >
          <Button
            icon={KeyRound}
            size="lg"
            aria-expanded={isPasswordOpen}
            onClick={() => mayLeave() && setPasswordOpen(!isPasswordOpen)}
          >
            {isPasswordOpen ? 'Сховати' : 'Змінити пароль'}
          </Button>
        </SettingsRow>
        <SettingsRow
          label="Двофакторна автентифікація"
          sub="Вхід додатково підтверджується кодом з Google Authenticator чи 1Password."
          last
        >
          {me.totp_enabled && (
            <Pill tone="positive">
              <Check size={12} /> Увімкнено
            </Pill>
          )}
          <Button size="lg" onClick={onOpenSecurity}>
            {me.totp_enabled ? 'Керувати' : 'Налаштувати'}
          </Button>
        </SettingsRow>
      </div>
    </div>
  )
}
