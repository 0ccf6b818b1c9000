import { X } from 'lucide-react'
import { CheckLine } from '@/ui_kit/CheckLine'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { BANK_TEXT_LENGTH, SAMPLE_RECEIVER, typedReceiver } from '../paymentLink'
import { type LinkForm, typingWarnings } from './linkForm'
import type { SavedRequisites } from './savedRequisites'

const KINDS = [
  ['payment', 'Разовий'],
  ['template', 'Постійне'],
] as const
const KIND_HINTS = {
  payment: 'Для конкретного замовлення, діє 30 днів.',
  template: 'Одне посилання без терміну — для профілю чи чату.',
}

interface Props {
  form: LinkForm
  saved: readonly SavedRequisites[]
  onChange: (change: Partial<LinkForm>) => void
  onForget: (iban: string) => void
}
export function CreatorFields({ form, saved, onChange, onForget }: Props) {
  const warnings = typingWarnings(typedReceiver(form))
  const typed = (name: 'name' | 'iban' | 'code' | 'amount' | 'purpose') => ({
    value: form[name],
    onChange: (text: string) => onChange({ [name]: text }),
  })
  return (
    <>
      <div className="iban-kind">
        <GlassSeg ariaLabel="Вид посилання" options={KINDS} value={form.kind} onChange={(kind) => onChange({ kind })} />
        <p className="pay-quiet">{KIND_HINTS[form.kind]} Порожню суму впише платник.</p>
      </div>
      {saved.length > 0 && (
        <div className="kx-field">
          <span className="lg-label lg-label--soft">Мої реквізити</span>
          <ul className="iban-saved">
            {saved.map(({ name, code, iban, purpose }) => (
              <li key={iban} className="kx-chip">
                <button type="button" onClick={() => onChange({ name, code, iban, purpose: purpose || form.purpose })}>
                  {name} · …{iban.slice(-4)}
                </button>
                <button type="button" aria-label="Забути реквізити" onClick={() => onForget(iban)}>
                  <X size={13} />
                </button>
              </li>
            ))}
          </ul>
        </div>
      )}
      <TextField
        label="Отримувач — назва ФОП або компанії"
        maxLength={BANK_TEXT_LENGTH}
        placeholder={SAMPLE_RECEIVER}
        {...typed('name')}
      />
      <TextField label="IBAN" autoCapitalize="characters" placeholder="UA21 3223 1300 0002 …" {...typed('iban')} />
      {warnings.iban && <p className="iban-warning">{warnings.iban}</p>}
      <FieldRow>
        <TextField label="ЄДРПОУ / РНОКПП" inputMode="numeric" placeholder="10 цифр" {...typed('code')} />
        <TextField label="Сума, грн" inputMode="decimal" placeholder="Впише платник" {...typed('amount')} />
      </FieldRow>
      {warnings.code && <p className="iban-warning">{warnings.code}</p>}
      <TextField
        label="Призначення платежу"
        maxLength={BANK_TEXT_LENGTH}
        placeholder="Порожньо — впише платник"
        {...typed('purpose')}
      />
      <CheckLine checked={form.isRemembered} onChange={(isRemembered) => onChange({ isRemembered })}>
        Запамʼятати реквізити на цьому пристрої
      </CheckLine>
    </>
  )
}
