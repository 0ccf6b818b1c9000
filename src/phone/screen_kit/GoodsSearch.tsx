/*
 * Searches the stock while text is typed and hands the whole chosen row to the caller, not just
 * its article. The typed text is the only state here; results, error and retry come from
 * useGoodsSearch.
 */
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { articleText, type MasterStockRecord } from '@/stock/stock'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { Caption, Picture, TextInput } from './pieces'
import { useGoodsSearch } from './workData'

/**
 * An empty name is skipped like a missing one, down to the article.
 */
export const goodsName = ({ name_uk, name, sku }: MasterStockRecord) => name_uk || name || sku

/** Finds a row of the stock by its name or article. */
export function GoodsSearch({ onChoose }: { onChoose: (row: MasterStockRecord) => void }) {
  const [text, setText] = useState('')
  const { items, error, retry } = useGoodsSearch(text)
  // For a blank field undefined hides the list and the 'nothing found' line alike; only an empty
  // array shows that line.
  const found = text.trim() ? items : undefined
  return (
    <>
      <TextInput inputMode="search" placeholder="Назва або артикул…" autoFocus value={text} onChange={setText} />
      {error && (
        <ReadProblem tone="negative" onRetry={retry}>
          {errorText(error)}
        </ReadProblem>
      )}
      {found?.length === 0 && <p className="ph-hint">Нічого не знайдено</p>}
      {found?.map((row) => (
        <button key={row.sku} type="button" className="ph-row pw-wrapping" onClick={() => onChoose(row)}>
          <Picture src={row.image_url} />
          <Caption title={goodsName(row)}>{articleText(row.sku)}</Caption>
        </button>
      ))}
    </>
  )
}
