import { decimalComma, toHundredths } from '@/core/format'
import type { ParcelDims } from '@/core/vocab/delivery'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { ParcelSizePicker } from '../form/ParcelSizePicker'
import type { OrderParcelRecord } from '../waybillsContract'
import { isStockBox } from './form'
import type { FormPartProps } from './NpWaybillDialog'

interface Props extends FormPartProps {
  weight: string
  dims: ParcelDims
  description: string
  stock: OrderParcelRecord['parcel'] | undefined
}
export function Parcel({ form, change, weight, dims, description, stock }: Props) {
  return (
    <>
      <FieldRow>
        <TextField
          inputMode="decimal"
          label="Вага, кг"
          value={form.weight ?? decimalComma(weight)}
          onChange={(text) => change({ weight: text })}
        />
        <TextField label="Місць" inputMode="numeric" value={form.seats} onChange={(seats) => change({ seats })} />
        <TextField label="Оголош. варт." inputMode="numeric" value={form.cost} onChange={(cost) => change({ cost })} />
      </FieldRow>
      <div className="kx-field">
        <span className="lg-label lg-label--soft">Об'ємна вага, кг</span>
        <ParcelSizePicker dims={dims} onChange={(sides) => change({ dims: sides })} />
        {isStockBox(stock, dims, form.seats) && (
          <p className="kx-hint">
            Вага й габарити — з товарів на Складі: разом {decimalComma(stock.weight)} кг, об'єм усіх товарів{' '}
            {decimalComma(stock.volume_m3)} м³ (об'ємна вага {decimalComma(toHundredths(stock.volume_m3 * 250))} кг).
          </p>
        )}
      </div>
      <TextField label="Опис вантажу" value={description} onChange={(text) => change({ description: text })} />
    </>
  )
}
