import { TextField, type TextFieldProps } from '@/ui_kit/Field'
import { readCollectedSum } from '../cashOnDelivery'

/** What the carrier has to collect for the goods. */
export const CollectedField = (props: Pick<TextFieldProps, 'label' | 'placeholder' | 'value' | 'onChange'>) => (
  <TextField
    inputMode="decimal"
    {...props}
    problem={readCollectedSum(props.value) === null ? 'Вкажіть суму в гривнях або очистьте поле' : null}
  />
)
