import { type ComponentType, type ReactNode, useCallback, useDeferredValue, useState } from 'react'
import { matcher } from '@/core/search'
import { Button } from './Button'
import { Toolbar } from './Screen'
import { SearchBox } from './SearchBox'
import './LongList.css'

const PORTION = 60

interface SearchProps {
  value: string
  onChange: (text: string) => void
  placeholder: string
}
const SearchAbove = (props: SearchProps) => (
  <Toolbar>
    <SearchBox {...props} />
  </Toolbar>
)

interface Props<T> {
  items: readonly T[]
  /** What a search looks through. */
  textsOf: (item: T) => readonly unknown[]
  searchHint: string
  /** The search field of another face. */
  Search?: ComponentType<SearchProps>
  /** Something below the list is wanted now: more comes only by the button, or it would move away. */
  isHeld?: boolean
  /** Takes off a filter that may hide what is searched. */
  onEverywhere?: () => void
  children: (drawn: readonly T[]) => ReactNode
}

/**
 * Draws a list of thousands in portions, the next as the end of the last comes near. The browser's own search would miss
 * what isn't drawn, so a long list has a field for it.
 */
export function LongList<T>(props: Props<T>) {
  const { items, textsOf, searchHint, Search = SearchAbove, isHeld = false, onEverywhere, children } = props
  const [search, setSearch] = useState('')
  const [most, setMost] = useState(PORTION)
  const asked = useDeferredValue(search.trim())
  const fits = matcher(asked)
  const found = asked ? items.filter((item) => fits(...textsOf(item))) : items
  const left = found.length - most

  const drawMore = useCallback(() => setMost((count) => count + PORTION), [])
  const watchEnd = useCallback(
    (end: HTMLElement) => {
      const watcher = new IntersectionObserver((sightings) => sightings.at(-1)?.isIntersecting && drawMore())
      watcher.observe(end)
      return () => watcher.disconnect()
    },
    [drawMore],
  )
  function handleSearch(text: string) {
    setSearch(text)
    setMost(PORTION)
  }
  return (
    <>
      {(items.length > PORTION || search) && <Search value={search} onChange={handleSearch} placeholder={searchHint} />}
      {asked && found.length === 0 ? (
        <>
          <p className="kx-waiting">Нічого не знайдено</p>
          {onEverywhere && (
            <div className="kx-more">
              <Button onClick={onEverywhere}>Шукати серед усіх</Button>
            </div>
          )}
        </>
      ) : (
        children(found.slice(0, most))
      )}
      {left > 0 && (
        <div className="kx-more">
          {!isHeld && <span key={most} ref={watchEnd} />}
          <Button size="lg" onClick={drawMore}>
            Показати ще ({left})
          </Button>
        </div>
      )}
    </>
  )
}
