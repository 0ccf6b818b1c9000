import { MapPin, Search } from 'lucide-react'
import { type Ref, useEffect, useId, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useDebounced } from '@/core/useDebounced'
import { NotPicked } from '@/ui_kit/SearchPicker'
import type { MeestBranchRecord } from './shopsContract'
import { findMeestBranches } from './shopsData'
import './cards.css'

interface Props {
  shopId: number
  /** Id of the chosen branch. */
  value?: string | null
  label?: string | null
  onPick: (branch: MeestBranchRecord) => void
  /** Its field. While a text stands there, a form would go out with the branch that is to be replaced. */
  search?: Ref<HTMLInputElement>
  placeholder?: string
}

const numberIn = (text: string) => Number(/\d+/.exec(text)?.[0])
/** What Enter takes: the branch of the typed number, or of the typed words, if no other fits as well. */
function branchMeant(branches: readonly MeestBranchRecord[], typed: string): MeestBranchRecord | undefined {
  const number = numberIn(typed)
  const fitting = branches.filter(({ label }) => !number || numberIn(label) === number)
  return fitting.length === 1 ? fitting[0] : undefined
}

interface Found {
  query: string
  items: readonly MeestBranchRecord[]
  error: string | null
}

export function MeestBranchPicker({
  shopId,
  value,
  label,
  onPick,
  search,
  placeholder = 'Місто і номер, напр. Київ 26',
}: Props) {
  const id = useId()
  const [text, setText] = useState('')
  const [found, setFound] = useState<Found | null>(null)
  const query = text.trim().length < 2 ? '' : text.trim()
  // Nothing while somebody types: a search for what stood there before ends.
  const asked = useDebounced(query, 450) === query ? query : ''

  useEffect(() => {
    if (!asked) return
    const search = new AbortController()
    findMeestBranches(shopId, asked, search.signal)
      .then((items) => ({ query: asked, items, error: null }))
      .catch((problem) => ({ query: asked, items: [], error: errorText(problem) }))
      .then((answer) => search.signal.aborted || setFound(answer))
    return () => search.abort()
  }, [shopId, asked])

  const change = (next: string) => {
    setText(next)
    if (next.trim().length < 2) setFound(null)
  }
  const isAnswered = found?.query === query
  function pick(branch: MeestBranchRecord) {
    onPick(branch)
    change('')
  }
  return (
    <div className="shop-branches">
      {value && (
        <p className="shop-branch">
          <MapPin size={14} />
          {label || 'Відділення обрано'}
        </p>
      )}
      <div className="shop-search">
        <Search size={15} />
        <input
          ref={search}
          className="lg-input"
          aria-label="Пошук відділення Meest"
          aria-controls={id}
          inputMode="search"
          autoComplete="off"
          placeholder={value ? 'Змінити: місто і номер' : placeholder}
          value={text}
          onChange={(event) => change(event.target.value)}
          onKeyDown={(event) => {
            if (event.key !== 'Enter') return
            // A search is no form to be sent.
            event.preventDefault()
            const meant = isAnswered && branchMeant(found.items, query)
            if (meant) pick(meant)
          }}
        />
        {asked && !isAnswered && <span>Шукаю…</span>}
      </div>
      <NotPicked text={text} />
      <div id={id} className="shop-branch-list" aria-live="polite">
        {found?.error && <p className="kx-field-problem">{found.error}</p>}
        {isAnswered && !found.error && found.items.length === 0 && (
          <p className="shop-hint">Нічого не знайшли. Напишіть місто, а потім номер відділення.</p>
        )}
        {found?.items.map((branch) => (
          <button key={branch.id} type="button" onClick={() => pick(branch)}>
            {branch.label}
            {branch.max_weight ? ` · до ${branch.max_weight} кг` : ''}
          </button>
        ))}
      </div>
    </div>
  )
}
