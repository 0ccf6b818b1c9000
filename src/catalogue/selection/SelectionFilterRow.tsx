import { goodsPlace } from '@/core/vocab/goodsPlaces'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { Toolbar } from '@/ui_kit/Screen'
import type { SelectionFilters } from './selectionData'
import type { SelectionPages } from './useSelectionPages'

type Place = Omit<SelectionFilters, 'q'>
interface Props extends Pick<SelectionPages, 'shops' | 'marketplaces'> {
  place: Place
  onChange: (place: Place) => void
}

export function SelectionFilterRow({ shops, marketplaces, place, onChange }: Props) {
  if (shops.length < 2 && marketplaces.length < 2) return null
  return (
    <Toolbar>
      {shops.length > 1 && (
        <select
          className="lg-input sel-shop"
          aria-label="ФОП"
          value={place.shop_id}
          onChange={({ target }) => onChange({ ...place, shop_id: target.value })}
        >
          <option value="">Усі ФОПи</option>
          {shops.map(({ id, name }) => (
            <option key={id} value={id}>
              {name}
            </option>
          ))}
        </select>
      )}
      {marketplaces.length > 1 &&
        ['', ...marketplaces].map((marketplace) => (
          <ChoiceChip
            key={marketplace}
            isOn={marketplace === place.marketplace}
            onClick={() => onChange({ ...place, marketplace })}
          >
            {goodsPlace(marketplace) || 'Усі'}
          </ChoiceChip>
        ))}
    </Toolbar>
  )
}
