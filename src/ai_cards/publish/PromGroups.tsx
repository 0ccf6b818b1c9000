/*
 * Lets the user choose one group of a shop by radio button, with a filter box once there are more
 * than six groups. The filter is kept here, but the chosen group belongs to the caller and doesn't
 * change while the list is narrowed. When the filter hides the chosen group, the typed text is
 * passed on as a search still without a pick.
 */
import { useState } from 'react'
import type { PromGroupRecord } from '@/catalogue/marketCategories'
import { matches } from '@/core/search'
import { SearchBox } from '@/ui_kit/SearchBox'
import { awaited, NotPicked } from '@/ui_kit/SearchPicker'

const MOST_WITHOUT_FILTER = 6

interface Props {
  groups: PromGroupRecord[]
  value: number | undefined
  onChange: (id: number) => void
}

export function PromGroups({ groups, value, onChange }: Props) {
  // Lives as long as the component: the Prom dialog keys it by shop, so another shop starts with
  // an empty filter.
  const [filter, setFilter] = useState('')
  // With group 5 chosen, a filter that still shows 5 leaves `sought` empty; one that hides it
  // makes `sought` the typed text.
  const shown = groups.filter(({ name }) => matches(filter, name))
  // Whoever searches for another group must not publish into the one that is out of sight.
  const sought = shown.some(({ id }) => id === value) ? '' : filter
  return (
    <>
      {groups.length > MOST_WITHOUT_FILTER && (
        <SearchBox
          label="Пошук групи"
          placeholder="Пошук групи"
          {...awaited(sought)}
          value={filter}
          onChange={setFilter}
          // Enter would send the form around it, and publish.
          onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
        />
      )}
      <NotPicked text={sought} />
      <div className="ai-groups">
        {shown.map(({ id, name, parent_id }) => (
          <label key={id} className="ai-choice">
            <input type="radio" name="prom-group" checked={id === value} onChange={() => onChange(id)} />
            {name}
            {!parent_id && <span className="ai-quiet">коренева</span>}
          </label>
        ))}
      </div>
    </>
  )
}
