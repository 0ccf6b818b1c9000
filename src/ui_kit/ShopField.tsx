import { getActiveShopId } from '@/core/api/browserSession'
import { shortFop } from '@/core/shopNames'
import { SelectField } from './Field'

interface Props {
  shops: readonly { id: number; name: string }[]
  /** 0 while none is named: the server finds it by the goods. */
  value: number | undefined
  onChange: (id: number) => void
}
/** Whose something is that is being made. It stays away where nobody could take it for another ФОП's. */
export function ShopField({ shops, value, onChange }: Props) {
  const isOther = value !== undefined && !['', String(value)].includes(getActiveShopId())
  if (shops.length < 2 && !isOther) return null
  const named = shops.map(({ id, name }) => [String(id), shortFop(name)] as const)
  return (
    <SelectField
      label="ФОП"
      value={String(value)}
      options={value === 0 ? [['0', 'Автоматично'], ...named] : named}
      onChange={(id) => onChange(Number(id))}
    />
  )
}
