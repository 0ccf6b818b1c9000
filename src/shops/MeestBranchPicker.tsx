import { MapPin, Search } from 'lucide-react'
import { useEffect, useId, useState } from 'react'
import { errorText } from '@/core/api'
import { useDebounced } from '@/core/useDebounced'
import { findMeestBranches, type MeestBranchRecord } from './shopsData'
import './cards.css'

interface Props {
  shopId: number
  /** Id of the chosen branch. */
  value?: string | null
  label?: string | null
  onPick: (branch: MeestBranchRecord) => void
  placeholder?: string
}

interface Found {
  query: string
  items: MeestBranchRecord[]
  error: string | null
}

export function MeestBranchPicker({
  shopId,
  value,
  label,
  onPick,
  placeholder = 'Місто і номер, напр. Київ 26',
}: Props) {
  const id = useId()
  const [text, setText] = useState('')
  const [found, setFound] = useState<Found | null>(null)
  const query = text.trim().length < 2 ? '' : text.trim()
  const settled = useDebounced(query, 450)

  useEffect(() => {
    if (!settled) return
    const search = new AbortController()
    findMeestBranches(shopId, settled, search.signal)
      .then((items) => ({ query: settled, items, error: null }))
      .catch((problem) => ({ query: settled, items: [], error: errorText(problem) }))
      .then((answer) => search.signal.aborted || setFound(answer))
    return () => search.abort()
  }, [shopId, settled])

  // Only the answer to what stands in the field counts.
  const answer = query && found?.query === query ? found : null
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
          className="lg-input"
          aria-label="Пошук відділення Meest"
          aria-controls={id}
          autoComplete="off"
          placeholder={value ? 'Змінити: місто і номер' : placeholder}
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
      </div>
      <div id={id} className="shop-branch-list" aria-live="polite">
        {query && !answer && <p className="shop-hint">Шукаю…</p>}
        {answer?.error && <p className="kx-field-problem">{answer.error}</p>}
        {answer && !answer.error && answer.items.length === 0 && (
          <p className="shop-hint">Нічого не знайшли. Напишіть місто, а потім номер відділення.</p>
        )}
        {answer?.items.map((branch) => (
          <button
            key={branch.id}
            type="button"
            onClick={() => {
              onPick(branch)
              setText('')
            }}
          >
            {branch.label}
            {branch.max_weight ? ` · до ${branch.max_weight} кг` : ''}
          </button>
        ))}
      </div>
    </div>
  )
}
