/*
 * Takes the counted quantities of raw materials and posts them together as one act, or lists the
 * earlier acts. What is typed is kept by material id, and the counted lines, the total difference
 * and the unsaved mark are derived from it on each render. A blank field means "not counted" and
 * is left out of the act, whereas 0 is a real count. The typed text lives above both panes, so a
 * look at the history doesn't lose it, but submitting is allowed only from the count pane.
 */
import { ClipboardCheck } from 'lucide-react'
import { memo, useCallback, useState } from 'react'
import { dotted, parseAmount } from '@/core/format'
import { tellWrittenOff } from '@/finance/tellWrittenOff'
import { fullDay } from '@/stock/expiry'
import { TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Loaded } from '@/ui_kit/Loaded'
import { formatQty, formatUahSign, isBlank, textOrNull } from '../figures'
import { LineInput } from '../LineEditor'
import { Cost, Rows, Toned, TotalBox } from '../pieces'
import { postCount, useCounts, useMaterials, useProductionWrite } from '../productionData'
import type { MaterialRecord } from '../records'

const PANES = [
  ['count', 'Провести'],
  ['history', 'Історія актів'],
] as const

/**
 * Counted minus recorded: 12 in the system and 10 typed give -2, a shortage. Null means there is
 * no number to compare yet, which the row shows as a dash and the sum takes as 0.
 */
function differenceOf(material: MaterialRecord, typed = '') {
  const actual = parseAmount(typed)
  return actual === null ? null : actual - material.qty
}

export function InventoryCountDialog({ onClose }: { onClose: () => void }) {
  const [pane, setPane] = useState<'count' | 'history'>('count')
  // Holds the raw text, not numbers, so a half-typed figure stays as it was entered. A material
  // without an entry reads as blank.
  const [typed, setTyped] = useState<Record<number, string>>({})
  const [note, setNote] = useState('')
  const materials = useMaterials()
  const counts = useCounts()
  const { write, error, setError } = useProductionWrite()
  // The updater form needs nothing from the render, so the callback keeps one identity. A new
  // function each time would defeat the memo of CountRow and redraw every row on each keystroke.
  const handleType = useCallback((id: number, text: string) => setTyped((now) => ({ ...now, [id]: text })), [])

  // Blankness is judged by the text: testing the parsed number for truth would drop a typed 0, the
  // very case of a material that has run out.
  const counted = (materials.data?.items ?? []).filter(({ id }) => !isBlank(typed[id] ?? ''))
  // Each difference is priced at the average cost, and surplus offsets shortage: 2 short at 50 and
  // 1 over at 30 give -100 + 30 = -70.
  const sum = counted.reduce((all, one) => all + (differenceOf(one, typed[one.id]) ?? 0) * one.avg_cost, 0)

  // With nothing counted it sets the error and stops before any request. Otherwise it hands back
  // the outcome of the write to the form.
  async function post() {
    if (counted.length === 0) return setError('Введи фактичну кількість хоч для однієї позиції')
    // Sends the quantity found, not the difference. Materials left blank are absent, so they
    // aren't posted as zero.
    const lines = counted.map(({ id }) => ({ material_id: id, actual_qty: parseAmount(typed[id]) }))
    const isPosted = await write(() => postCount({ note: textOrNull(note), lines }))
    // The sign is turned because a shortage makes the sum negative: -70 is told as 70. It waits
    // for the write to succeed, so a failed act announces nothing.
    if (isPosted) tellWrittenOff('нестачу', -sum)
    return isPosted
  }

  return (
    <FormDialog
      isFinal
      icon={ClipboardCheck}
      title="Інвентаризація сировини"
      subtitle="Введи фактичні залишки — система зафіксує розбіжності"
      maxWidth={620}
      submitLabel="Провести інвентаризацію"
      busyLabel="…"
      canSubmit={pane === 'count'}
      isDirty={counted.length > 0 || note !== ''}
      error={error}
      onSubmit={post}
      onClose={onClose}
    >
      <GlassSeg size="sm" options={PANES} value={pane} onChange={setPane} />
      {pane === 'history' ? (
        <Loaded read={counts} isEmpty={({ items }) => items.length === 0} empty="Актів ще нема.">
          {({ items }) => (
            <Rows>
              {items.map((act) => (
                <li key={act.id}>
                  <span>{dotted(`#${act.id}`, fullDay(act.created_at), act.note, `${act.lines_count} поз.`)}</span>
                  <Cost>
                    <SumDifference sum={act.diff_value} />
                  </Cost>
                </li>
              ))}
            </Rows>
          )}
        </Loaded>
      ) : (
        <>
          <Loaded read={materials} isEmpty={({ items }) => items.length === 0} empty="Сировини нема.">
            {({ items }) => (
              <table className="prod-count">
                <thead>
                  <tr>
                    <th>Сировина</th>
                    <th>Система</th>
                    <th>Факт</th>
                    <th>Різн.</th>
                  </tr>
                </thead>
                <tbody>
                  {items.map((one) => (
                    <CountRow key={one.id} material={one} typed={typed[one.id] ?? ''} onType={handleType} />
                  ))}
                </tbody>
              </table>
            )}
          </Loaded>
          <TextField
            label="Нотатка (необов'язково)"
            placeholder="напр. місячна інвентаризація"
            value={note}
            onChange={setNote}
          />
          <Cost>
            <TotalBox label="Сумарна розбіжність">
              <SumDifference sum={sum} />
            </TotalBox>
          </Cost>
        </>
      )}
    </FormDialog>
  )
}

/**
 * `typed` is this row's own text. Passing the whole map would change the props of all rows with
 * each key pressed.
 */
interface RowProps {
  material: MaterialRecord
  typed: string
  onType: (id: number, text: string) => void
}
/**
 * Memoised so that typing in one row redraws that row alone, as long as `material` and `onType`
 * keep their identity.
 */
const CountRow = memo(function CountRow({ material, typed, onType }: RowProps) {
  const { id, code, name, qty } = material
  const difference = differenceOf(material, typed)
  return (
    <tr>
      <td title={name}>
        {code} · {name}
      </td>
      <td>{formatQty(qty)}</td>
      <td>
        <LineInput
          label={`Факт: ${code}`}
          placeholder={formatQty(qty)}
          value={typed}
          onChange={(text) => onType(id, text)}
        />
      </td>
      <td>
        {difference === null ? (
          <Toned tone="neutral">—</Toned>
        ) : (
          <Difference by={difference} least={1e-9} format={formatQty} />
        )}
      </td>
    </tr>
  )
})

/**
 * A difference smaller than `least` is shown as a neutral zero, so a floating-point remainder such
 * as 0.1 + 0.2 - 0.3 gets neither sign nor colour. The plus is added by hand; a negative figure
 * goes to `format` with its own sign.
 */
function Difference({ by, least, format }: { by: number; least: number; format: (figure: number) => string }) {
  if (Math.abs(by) < least) return <Toned tone="neutral">{format(0)}</Toned>
  return <Toned tone={by > 0 ? 'positive' : 'negative'}>{`${by > 0 ? '+' : ''}${format(by)}`}</Toned>
}
/**
 * Money is cut off at 0.01, far coarser than the 1e-9 used for quantities, which may differ by
 * small fractions that matter.
 */
const SumDifference = ({ sum }: { sum: number }) => <Difference by={sum} least={0.01} format={formatUahSign} />
