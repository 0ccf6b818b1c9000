import type { TextFieldProps } from '@/ui_kit/Field'
import { readCollectedSum } from '../cashOnDelivery'
import { FigureField } from './FigureField'

/** What the carrier has to collect for the goods. */
export const CollectedField = (props: Pick<TextFieldProps, 'label' | 'placeholder' | 'value' | 'onChange'>) => (
  <FigureField
    {...props}
    problem={readCollectedSum(props.value) === null ? 'Вкажіть суму в гривнях або очистьте поле' : null}
  />
)
