import { TextField } from '@/ui_kit/Field'
import { SAMPLE_RECEIVER } from '../paymentLink'

export interface TypedReceiver {
  name: string
  code: string
  iban: string
}
interface Props {
  nameLabel: string
  value: TypedReceiver
  onChange: (receiver: TypedReceiver) => void
}
export const ReceiverFields = ({ nameLabel, value, onChange }: Props) => (
  <>
    <TextField
      label={nameLabel}
      placeholder={SAMPLE_RECEIVER}
      value={value.name}
      onChange={(name) => onChange({ ...value, name })}
    />
    <TextField
      label="ЄДРПОУ або РНОКПП (ІПН)"
      placeholder="10 цифр"
      inputMode="numeric"
      isMono
      value={value.code}
      onChange={(code) => onChange({ ...value, code })}
    />
    <TextField
      label="IBAN"
      placeholder="UA00 0000 0000 0000 0000 0000 0000 0"
      isMono
      value={value.iban}
      onChange={(iban) => onChange({ ...value, iban })}
    />
  </>
)
