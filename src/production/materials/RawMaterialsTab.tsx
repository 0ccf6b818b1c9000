/*
 * Lists the raw materials with a search and two summary tiles, and opens the dialogs for adding,
 * editing and counting them. One read, made with the search text, supplies the tiles, the cards
 * and the latest version of the record being edited. A single state value says which dialog is
 * open, so there can't be two at once.
 */
import { Boxes, ClipboardCheck, Plus, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { dotted } from '@/core/format'
import { canDo, canSeeCosts } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { KpiCard } from '@/ui_kit/KpiCard'
import { Pill } from '@/ui_kit/Pill'
import { Tiles, Toolbar } from '@/ui_kit/Screen'
import { SearchBox } from '@/ui_kit/SearchBox'
import { formatQty, formatUahSign } from '../figures'
import { MaterialDialog } from '../MaterialDialog'
import { CardList, Cost, costText, Toned } from '../pieces'
import { useMaterials } from '../productionData'
import type { MaterialRecord } from '../records'
import { InventoryCountDialog } from './InventoryCountDialog'

export function RawMaterialsTab() {
  const [search, setSearch] = useState('')
  // A word opens the matching dialog and a record opens its editor. The record is the one that was
  // clicked: the editor prefers the row with the same id from the latest data, and falls back on
  // this copy when a reload or another search no longer brings that row.
  const [opened, setOpened] = useState<MaterialRecord | 'new' | 'count' | null>(null)
  // The tiles show a dash while `data` is undefined, so an unanswered read isn't mistaken for an
  // empty store.
  const { data, error, isLoading, mutate } = useMaterials(search)
  const close = () => setOpened(null)
  return (
    <>
      <Tiles>
        <KpiCard size="sm" label="Позицій сировини" value={data?.total ?? '—'} />
        <Cost>
          <KpiCard
            size="sm"
            label="Вартість складу"
            value={data ? formatUahSign(data.total_value) : '—'}
            valueColor="var(--positive)"
          />
        </Cost>
      </Tiles>
      <Toolbar className="prod-bar">
        <SearchBox placeholder="Пошук за назвою чи кодом" value={search} onChange={setSearch} />
        {canDo('stock_edit') && (
          <Button icon={ClipboardCheck} aria-label="Інвентаризація" onClick={() => setOpened('count')}>
            <span className="prod-wide-only">Інвентаризація</span>
          </Button>
        )}
        <Button icon={Plus} kind="primary" onClick={() => setOpened('new')}>
          Сировина
        </Button>
      </Toolbar>
      <CardList
        // A search that failed must not show the answer to the one before it.
        read={{ data: error && search ? undefined : data, error, isLoading, mutate }}
        icon={Boxes}
        empty={search ? 'Нічого не знайдено.' : 'Сировини ще нема.'}
        emptyHint={
          !search && (
            <>
              Натисни <b>«Сировина»</b> щоб додати першу.
            </>
          )
        }
        cardOf={materialCard}
        onOpen={setOpened}
      />
      {opened === 'count' && <InventoryCountDialog onClose={close} />}
      {opened === 'new' && <MaterialDialog onClose={close} />}
      {opened && typeof opened === 'object' && (
        <MaterialDialog material={data?.items.find(({ id }) => id === opened.id) ?? opened} onClose={close} />
      )}
    </>
  )
}

/**
 * Returns the parts of a card as a plain object, not an element. The warning pill follows
 * `low_stock` from the record and isn't worked out here from quantity and minimum. A reorder point
 * of 0 means no minimum is mentioned, and the cost per unit is added only if canSeeCosts allows
 * it. `!(qty > 0)` gives the negative tone to zero and to negative stock, and to an undefined
 * quantity as well, which `qty <= 0` would let through.
 */
const materialCard = ({ code, name, unit, qty, avg_cost, stock_value, reorder_point, low_stock }: MaterialRecord) => ({
  title: (
    <>
      <code>{code}</code> <span>{name}</span>{' '}
      {low_stock && (
        <Pill tone="warning">
          <TriangleAlert size={11} aria-hidden="true" /> дозамовити
        </Pill>
      )}
    </>
  ),
  text: dotted(
    canSeeCosts() && `Собівартість ${formatUahSign(avg_cost)} / ${unit}`,
    reorder_point > 0 && `мін ${formatQty(reorder_point)}`,
  ),
  figure: (
    <Toned tone={!(qty > 0) && 'negative'}>
      {formatQty(qty)} <small>{unit}</small>
    </Toned>
  ),
  remark: costText(stock_value),
})
