import { Search } from 'lucide-react'
import type { ComponentProps } from 'react'
import './SearchBox.css'

interface Props extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string
  onChange: (text: string) => void
  /** Name for screen readers. */
  label?: string
}
/** The search above a list. */
export const SearchBox = ({ onChange, label = 'Пошук', className = '', ...attributes }: Props) => (
  <div className={`kx-search ${className}`}>
    <Search size={14} aria-hidden="true" />
    <input
      type="search"
      className="lg-input"
      aria-label={label}
      autoComplete="off"
      spellCheck={false}
      {...attributes}
      onChange={({ target }) => onChange(target.value)}
    />
  </div>
)
