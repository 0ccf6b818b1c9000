/*
 * Shows what a dry run has found in a file and lets the user correct how it was read. It keeps no
 * state: fields and checkboxes display asked, and a change hands a whole new request to onChange,
 * which leads to a fresh preview. The notes between the controls and the sample spell out the
 * effects on quantities, costs and marketplaces, each shown just when its figure calls for it.
 */
import { formatNumber, formatRate } from '@/core/format'
import { useStockMode } from '@/core/stockMode'
import { CheckLine } from '@/ui_kit/CheckLine'
import { SelectField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { Thumb } from '@/ui_kit/Thumb'
import { LineText, Toned } from '../pieces'
import type { ProductImportPreview } from '../stock'
import type { ProductFile } from './importData'
import { KeptNotes } from './KeptNotes'
import './imports.css'

/**
 * Only puts a star on the label. Rows that lack an article or a name are counted in the notes as
 * skipped.
 */
const REQUIRED = ['name', 'sku']

interface Props {
  preview: ProductImportPreview
  /**
   * May be ahead of preview while a dry run is under way: the fields show the new choice at once,
   * the figures change with the answer.
   */
  asked: ProductFile
  onChange: (asked: ProductFile) => void
}

/** Which column holds what, and what would come of it. */
export function ProductFilePreview({ preview, asked, onChange }: Props) {
  const { fields, header, stats, sample, has_marketplaces, unread_sheets = [] } = preview
  const mode = useStockMode()
  // Columns without a title aren't offered, but the others keep their place in the file. A header
  // of "Артикул", an empty title and "Ціна" gives the options 0 and 2, not 0 and 1.
  const columns = header.flatMap((title, place) => (title ? [[String(place), title] as const] : []))
  function handleColumn(key: string, column: string) {
    // Takes the field out first, so that choosing "— немає —" leaves no trace of it. With { sku:
    // 0, name: 1 }, setting name to "3" gives { sku: 0, name: 3 }, and clearing it gives { sku: 0
    // }.
    const { [key]: _before, ...others } = asked.mapping ?? {}
    // The first column arrives as the text "0", which is truthy, so it isn't mistaken for no
    // column; it must be tested before Number turns it into 0. Spreading asked keeps the file,
    // shop and options in the new request.
    onChange({ ...asked, mapping: column ? { ...others, [key]: Number(column) } : others })
  }
  // The fields use ?? for the same reason: place 0 must show as the first column, not as none.
  // Figures stand behind Boolean() or > 0 because React would print a bare 0 as text. KeptNotes
  // gets no result here and so speaks of what is going to happen.
  return (
    <>
      <h3 className="stk-heading">Колонки файлу</h3>
      <div className="import-columns">
        {fields.map(({ key, label }) => (
          <SelectField
            key={key}
            label={REQUIRED.includes(key) ? `${label} *` : label}
            options={[['', '— немає —'], ...columns]}
            value={String(asked.mapping?.[key] ?? '')}
            onChange={(column) => handleColumn(key, column)}
          />
        ))}
      </div>
      <CheckLine checked={asked.isBarcodeSku} onChange={(isBarcodeSku) => onChange({ ...asked, isBarcodeSku })}>
        Якщо артикулу немає — використати штрих-код як артикул
      </CheckLine>
      <Note>
        Рядків у файлі: {stats.rows} → товарів: {stats.items} (нових {stats.new}, оновиться {stats.existing}). В
        наявності: {stats.with_qty} ({stats.units} шт.), з собівартістю: {stats.with_cost}, з фото: {stats.with_image}.
        {stats.merged > 0 &&
          ` Обʼєднано ${stats.merged} повторів (той самий артикул на різних складах — кількість додано).`}
        {Boolean(stats.sizes) && ` Розмірів і кольорів: ${stats.sizes}, у кожного свій артикул і залишок.`}
        {stats.no_sku > 0 && <Toned tone="warning"> Пропущено без артикулу: {stats.no_sku}.</Toned>}
        {Boolean(stats.no_name) && <Toned tone="warning"> Пропущено без назви: {stats.no_name}.</Toned>}
      </Note>
      {unread_sheets.length > 0 && (
        <Note tone="warning">
          Прочитано один аркуш. Є ще: {unread_sheets.join(', ')} — збережіть кожен окремим файлом і додайте після цього.
        </Note>
      )}
      {Boolean(stats.new_qty) && (
        <Note tone="warning">
          Залишок стане таким, як у файлі: змінених товарів — {stats.new_qty}
          {stats.pushed_qty ? `, з них і на майданчиках — ${stats.pushed_qty}` : ''}. Перевірте, чи файл свіжий.
        </Note>
      )}
      {Boolean(stats.new_costs) && (
        <Note tone="warning">
          Собівартість стане такою, як у файлі: змінених товарів — {stats.new_costs}. Щоб мати до чого повернутися,
          спершу збережіть «Експорт складу (CSV)».
        </Note>
      )}
      {Boolean(stats.kept_costs) && (
        <Note>
          Собівартість лишиться тою, за яку куплено: товарів — {stats.kept_costs}. Змінити її можна в рядку на Складі.
        </Note>
      )}
      {Boolean(stats.to_send) && (
        <CheckLine checked={asked.countsShelf ?? false} onChange={(countsShelf) => onChange({ ...asked, countsShelf })}>
          У файлі порахована вся полиця, разом із {stats.to_send} шт, які продано й ще не відправлено: відняти їх
        </CheckLine>
      )}
      <KeptNotes preview={preview} />
      {Boolean(stats.uncounted) && (
        <Note tone="warning">
          Залишок не зміниться: товарів із розмірами — {stats.uncounted}. Файл не каже, скільки в них якого розміру.
        </Note>
      )}
      {mode.me && !mode.enabled && !has_marketplaces && stats.new > 0 && (
        <Note tone="warning">
          Спільний склад вимкнено: після підключення маркетплейсу Склад показуватиме кількість з його карток, а не з
          файлу. Щоб головним був файл, спершу увімкніть «Спільний склад».
        </Note>
      )}
      {sample.length > 0 && <Sample sample={sample} />}
    </>
  )
}

/**
 * Rows are keyed by sku, so the sample has to hold each article once. Quantity goes through
 * formatNumber, cost and price through formatRate.
 */
const Sample = ({ sample }: Pick<ProductImportPreview, 'sample'>) => (
  <div className="stk-table-box" data-whole>
    <table className="kx-table">
      <thead>
        <tr>
          <th>Фото</th>
          <th>Артикул</th>
          <th data-wide>Назва</th>
          <th className="num">К-сть</th>
          <th className="num">Собівартість</th>
          <th className="num">Ціна</th>
        </tr>
      </thead>
      <tbody>
        {sample.map(({ image, sku, name, qty, cost, price }) => (
          <tr key={sku}>
            <td>
              <Thumb url={image} />
            </td>
            <td className="kx-mono stk-cut">{sku}</td>
            <td>
              <LineText name={name} />
            </td>
            <td className="num">{formatNumber(qty)}</td>
            <td className="num">{formatRate(cost)}</td>
            <td className="num">{formatRate(price)}</td>
          </tr>
        ))}
      </tbody>
    </table>
  </div>
)
