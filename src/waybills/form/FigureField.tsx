import { TextField, type TextFieldProps } from '@/ui_kit/Field'
import { selectOnEntry } from '@/ui_kit/selectOnEntry'

/** A measure or a sum. A new one takes its place: "2" typed beside the "1" of the seats would make twelve. */
export const FigureField = (props: TextFieldProps) => (
  <TextField inputMode="decimal" onFocus={selectOnEntry} {...props} />
)
