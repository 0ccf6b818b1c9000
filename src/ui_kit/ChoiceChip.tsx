import type { ComponentProps } from 'react'

/** One of several choices in a row, or a filter that is on or off. */
export const ChoiceChip = ({ isOn, ...button }: { isOn: boolean } & ComponentProps<'button'>) => (
  <button type="button" className={isOn ? 'kx-chip active' : 'kx-chip'} aria-pressed={isOn} {...button} />
)
