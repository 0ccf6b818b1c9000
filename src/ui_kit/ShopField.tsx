import { getActiveShopId } from '@/core/api/browserSession'
import { SelectField } from './Field'

interface Props {
  shops: readonly { id: number; name: string }[]
  value: number | undefined
  onChange: (id: number) => void
}
/** Whose something is that is being made. It stays away where nobody could take it for another ФОП's. */
export function ShopField({ shops, value, onChange }: Props) {
  const isOther = value !== undefined && !['', String(value)].includes(getActiveShopId())
  if (shops.length < 2 && !isOther) return null
  return (
    <SelectField
      label="ФОП"
      value={String(value)}
      options={shops.map(({ id, name }) => [String(id), name])}
      onChange={(id) => onChange(Number(id))}
    />
  )
}
