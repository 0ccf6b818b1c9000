import { Plus, X } from 'lucide-react'
import { useState } from 'react'
import { dotted } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { DateField } from '@/ui_kit/DateField'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { IconButton } from '@/ui_kit/IconButton'
import type { DatedRow, DateMode } from '../batches'
import { addDaysIso, expiryBadge } from '../expiry'
import { type Keyed, keyed, withChange, without } from '../keyedRows'
import { FigureInput, Toned } from '../pieces'
import type { ExpirySettings } from '../stock'

export const emptyDate = () => keyed<DatedRow>({ qty: '', date: '', lot: '' })

const MODES = [
  ['expires_at', 'Придатний до'],
  ['manufactured_at', 'Виготовлено'],
] as const

interface Props {
  settings: ExpirySettings
  mode: DateMode
  onMode: (mode: DateMode) => void
  rows: Keyed<DatedRow>[]
  onRows: (rows: Keyed<DatedRow>[]) => void
}
/** Until when the new pieces are good; a part of them may have another date. */
export function BatchDates({ settings, mode, onMode, rows, onRows }: Props) {
  const [hasLots, setHasLots] = useState(() => rows.some(({ lot }) => lot))
  const isMade = mode === 'manufactured_at'
  const isSplit = rows.length > 1
  return (
    <>
      <GlassSeg size="sm" ariaLabel="Яка дата відома" options={MODES} value={mode} onChange={onMode} />
      {rows.map(({ key, qty, date, lot }) => {
        const change = (some: Partial<DatedRow>) => onRows(withChange(rows, key, some))
        const lastDay = isMade ? addDaysIso(date, settings.shelf_life_days) : date
        const badge = expiryBadge(lastDay, settings.expiry_alert_days)
        const preview = badge && dotted(isMade && `→ ${badge.label}`, badge.text)
        return (
          <div key={key} className="stk-text">
            <div className="stk-row batch-date">
              {isSplit && (
                <FigureInput
                  isWhole
                  label="Кількість з цією датою"
                  placeholder="шт"
                  value={qty}
                  onChange={(text) => change({ qty: text })}
                />
              )}
              <DateField
                aria-label={isMade ? 'Дата виготовлення' : 'Придатний до'}
                value={date}
                onChange={(day) => change({ date: day })}
              />
              {hasLots && (
                <input
                  className="lg-input"
                  aria-label="№ партії"
                  placeholder="№ партії"
                  maxLength={60}
                  value={lot}
                  onChange={({ target }) => change({ lot: target.value })}
                />
              )}
              {isSplit && <IconButton icon={X} title="Прибрати дату" onClick={() => onRows(without(rows, key))} />}
            </div>
            {preview && <Toned tone={badge?.tone}>{preview}</Toned>}
          </div>
        )
      })}
      <div className="stk-row" data-wraps>
        <Button icon={Plus} onClick={() => onRows([...rows, emptyDate()])}>
          Інша дата для частини
        </Button>
        {!hasLots && (
          <Button kind="ghost" onClick={() => setHasLots(true)}>
            Ще: № партії
          </Button>
        )}
      </div>
      <p className="kx-hint">
        Собівартість можна не вводити — візьмемо поточну. Продаємо спершу партію, що спливає раніше; прострочену — лише
        коли інших нема.
      </p>
    </>
  )
}
