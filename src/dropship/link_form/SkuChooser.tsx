/*
 * Chooses the goods of a dropper link: by search, one by one or all found, or the whole stock at
 * once. The parent owns the list of SKUs. Additions go up as stock records through `onAdd`, while
 * removals send the complete remaining list through `onChange`. Reading the whole stock runs
 * through the dialog's `writing` under the key 'all', which also drives the spinner and the
 * disabled button.
 */
import { ListChecks, Loader2, X } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import type { Write } from '@/core/api/useWrite'
import { normKey } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { FirstOnly } from '@/ui_kit/FirstOnly'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { SearchBox } from '@/ui_kit/SearchBox'
import { awaited, NotPicked } from '@/ui_kit/SearchPicker'
import { Thumb } from '@/ui_kit/Thumb'
import { readAllSkus, useSkuSearch } from '../dropperData'
import type { StockSku } from '../dropshipContract'

interface Props {
  skus: readonly string[]
  /** The dialog's own, so that a failure stands in its one error line. */
  writing: Write
  /**
   * Gets what was picked, including goods that are already in the list: nothing here filters them
   * out, so the receiver has to deal with repeats.
   */
  onAdd: (goods: readonly StockSku[]) => void
  onChange: (skus: readonly string[]) => void
}

export function SkuChooser({ skus, writing, onAdd, onChange }: Props) {
  const [note, setNote] = useState('')
  // The key must be the same as the one given to `writing.write` below, or the button would not
  // show its own run.
  const isLoading = writing.isRunning('all')

  async function addWholeStock() {
    // If the reading fails, the lines after it do not run: the list and the note stay as they
    // were, and the failure goes to `writing`.
    const { items, total, truncated } = await readAllSkus()
    onAdd(items)
    setNote(truncated ? `Додано перші ${total} товарів складу` : `Обрано всі товари складу: ${total}`)
  }
  function removeAll() {
    // The note speaks of the stock that was added, so it is emptied together with the list.
    onChange([])
    setNote('')
  }

  return (
    <>
      <div className="drop-chips kx-scroll-thin">
        {skus.length === 0 && <span className="kx-hint">Товарів не обрано</span>}
        {skus.map((sku) => (
          <span key={sku} className="drop-chip kx-mono">
            {sku}
            <button
              type="button"
              aria-label={`Прибрати ${sku}`}
              onClick={() => onChange(skus.filter((other) => other !== sku))}
            >
              <X size={12} />
            </button>
          </span>
        ))}
      </div>
      <div className="drop-form-line" data-wraps>
        <Button disabled={isLoading} onClick={() => writing.write(addWholeStock, { key: 'all' })}>
          {isLoading ? <Loader2 size={14} className="kx-spin" /> : <ListChecks size={14} />}
          Усі товари складу
        </Button>
        {skus.length > 0 && (
          <Button icon={X} onClick={removeAll}>
            Прибрати всі
          </Button>
        )}
        <span className="kx-hint" role="status">
          {note}
        </span>
      </div>
      <SkuSearch skus={skus} onAdd={onAdd} />
    </>
  )
}

function SkuSearch({ skus, onAdd }: Pick<Props, 'skus' | 'onAdd'>) {
  const [text, setText] = useState('')
  const search = useSkuSearch(text)
  // A blank text shows nothing, whatever the search still holds. The length is later compared with
  // `search.most`: if that were 20, then 12 found goods would be offered as "всі", but 20 as
  // "перші", since there may be more.
  const found = text.trim() ? (search.items ?? []) : []
  // Compared by `normKey`, so A-1 in the list marks a found a-1. The mark does not disable the
  // button.
  const chosen = new Set(skus.map(normKey))

  function pick(goods: readonly StockSku[]) {
    onAdd(goods)
    // An emptied text also closes the list of found goods, as `found` depends on it.
    setText('')
  }

  return (
    <div className="drop-sku-search">
      <SearchBox
        label="Додати товар"
        placeholder="Додати товар — почни вводити SKU або назву"
        {...awaited(text)}
        value={text}
        onChange={setText}
        onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
      />
      <NotPicked text={text} />
      {found.length > 0 && (
        <ul className="kx-found">
          <li>
            <button type="button" onClick={() => pick(found)}>
              <ListChecks size={16} />
              <b>
                Вибрати {found.length < search.most ? 'всі' : 'перші'} ({found.length})
              </b>
            </button>
          </li>
          {found.map((one) => (
            <li key={one.sku} data-chosen={chosen.has(normKey(one.sku)) || undefined}>
              <button type="button" onClick={() => pick([one])}>
                {one.image_url && <Thumb url={one.image_url} size={28} />}
                <span className="drop-goods">
                  <span>{one.name}</span>
                  <small className="kx-mono">
                    {one.sku} · залишок {one.qty ?? '—'}
                  </small>
                </span>
              </button>
            </li>
          ))}
          <li>
            <FirstOnly count={found.length} most={search.most} />
          </li>
        </ul>
      )}
      {search.error && (
        <ReadProblem className="kx-found-none" onRetry={search.retry}>
          {errorText(search.error)}
        </ReadProblem>
      )}
    </div>
  )
}
