import type { OrderParcelRecord } from '@/waybills/waybillsContract'
import type { Store } from '../core/facts'
import type { OrderFacts } from '../orders/orderFacts'
import { rowNow } from '../stock/stockFacts'

/** Only where weight and sizes of all goods are known. For Rozetka the box of the largest piece, else one that holds them all. */
export function parcelOf(store: Store, order: OrderFacts): OrderParcelRecord & { ttn_description: string } {
  const goods = order.lines.map(({ sku, name, quantity }) => ({ row: rowNow(store, sku), name, quantity }))
  const names = goods.map(({ row, name }) => row?.ttn_name || name)
  const ttn_description = (names.length > 1 ? `${names[0]} та інше` : (names[0] ?? 'Замовлення')).slice(0, 90)
  const boxes = goods.flatMap(({ row, quantity }) => {
    const { weight_kg, length_cm, width_cm, height_cm } = row ?? {}
    return weight_kg && length_cm && width_cm && height_cm
      ? [{ weight: weight_kg * quantity, sides: [length_cm, width_cm, height_cm] as const, quantity }]
      : []
  })
  if (boxes.length < goods.length || boxes.length === 0) return { parcel: null, ttn_description }
  const volumeOf = (sides: readonly [number, number, number]) => sides[0] * sides[1] * sides[2]
  const volume = boxes.reduce((sum, { sides, quantity }) => sum + volumeOf(sides) * quantity, 0)
  const [largest] = [...boxes].sort((a, b) => volumeOf(b.sides) - volumeOf(a.sides))
  const [length, width, height] = largest?.sides ?? [10, 10, 10]
  const pieces = boxes.reduce((sum, { quantity }) => sum + quantity, 0)
  const isAlone = order.marketplace === 'rozetka' || pieces === 1
  return {
    parcel: {
      weight: Math.round(boxes.reduce((sum, { weight }) => sum + weight, 0) * 100) / 100,
      length,
      width,
      height: isAlone ? height : Math.ceil(volume / (length * width)),
      volume_m3: Math.round(volume) / 1e6,
    },
    ttn_description,
  }
}

/** By a carrier's tariffs up to 2 kg, up to 10 kg and above, with the insurance of what is worth more than 500 грн. */
export const priceBy = (
  [light, usual, heavy]: readonly [number, number, number],
  kg: number,
  declared: number,
): number => Math.round((kg <= 2 ? light : kg <= 10 ? usual : heavy) + Math.max(0, declared - 500) * 0.005)
