import type { RawOrder } from '@/orders/order'
import { BY_NOVA_POSHTA, type OrderFacts } from '../orders/orderFacts'
import { usualMeestBranch } from '../waybills/meestDirectory'
import { npCityByName, usualBranch } from '../waybills/npDirectory'
import { type DemoBuyer, digits, type Random } from './people'

export interface DemoDelivery {
  /** As waybills name their carrier. */
  type: string
  ttn: () => string
  raw?: RawOrder
  /** What the order says of it. */
  order: Partial<OrderFacts>
}

/** To the branch nearest to the buyer's number that is open and takes money. */
function byNovaPoshta(random: Random, { city, branch }: DemoBuyer): DemoDelivery {
  const town = npCityByName(city)
  return {
    type: 'nova_poshta',
    ttn: () => `2045${digits(random, 10)}`,
    order: {
      ...BY_NOVA_POSHTA,
      delivery_address: `${city}, ${town && usualBranch(town, branch)?.name}`,
    },
  }
}

function byCourier(random: Random, buyer: DemoBuyer): DemoDelivery {
  const { city, street, house } = buyer
  const { order, ...delivery } = byNovaPoshta(random, buyer)
  const town = npCityByName(city)
  const flat = String(1 + Math.floor(random() * 90))
  return {
    ...delivery,
    order: {
      ...order,
      delivery_option_name: 'Курʼєр «Нова Пошта»',
      delivery_address: `${city}, ${street}, ${house}, кв. ${flat}`,
      np_address: {
        city_ref: town?.ref ?? '',
        city_name: city,
        street_ref: town?.streets.find((one) => street === `${one.kind} ${one.name}`)?.ref ?? '',
        street_name: street,
        building: String(house),
        flat,
      },
    },
  }
}

/** To one of Rozetka's own shops. Prom has a number of its own for it. */
function byRozetka(random: Random, { city, street, house }: DemoBuyer, marketplace: string): DemoDelivery {
  const order = {
    delivery_provider: 'Магазини Rozetka',
    delivery_address: `${city}, магазин Rozetka: ${street}, ${house}`,
  }
  if (marketplace === 'prom')
    return {
      type: 'rozetka_delivery',
      ttn: () => `PRM-${digits(random, 8)}`,
      order: { ...order, delivery_option_name: 'Доставка Rozetka' },
    }
  return {
    type: 'rozetka_delivery',
    ttn: () => `RMP-${digits(random, 9)}`,
    order: {
      ...order,
      delivery_service_name: 'Магазини Rozetka',
      delivery_service_id: 1,
      delivery_option_name: 'Самовивіз з магазинів Rozetka',
      delivery_cost: 49,
    },
  }
}

function byUkrposhta(random: Random, { city, street, house }: DemoBuyer): DemoDelivery {
  const uuid = [8, 4, 3, 3, 12].map((count) => digits(random, count))
  return {
    type: 'ukr_poshta',
    ttn: () => `05${digits(random, 11)}`,
    raw: { ukrposhta_state: { uuid: `${uuid[0]}-${uuid[1]}-4${uuid[2]}-8${uuid[3]}-${uuid[4]}` } },
    order: {
      delivery_provider: 'Укрпошта',
      delivery_option_name: 'Укрпошта Експрес',
      delivery_address: `${digits(random, 5)}, м. ${city}, ${street}, ${house}`,
    },
  }
}

function byMeest(random: Random, { city, branch }: DemoBuyer): DemoDelivery {
  const chosen = usualMeestBranch(city, branch)
  const barcode = `MR${digits(random, 10)}`
  return {
    type: 'meest',
    ttn: () => barcode,
    raw: { meest_state: { parcel_id: digits(random, 8), barcode } },
    order: {
      delivery_provider: 'Meest ПОШТА',
      delivery_option_name: 'Meest: до відділення',
      delivery_address: chosen?.label ?? city,
      raw: { delivery_provider_data: { provider: 'meest_express', recipient_warehouse_id: chosen?.id } },
    },
  }
}

export function chooseDelivery(random: Random, marketplace: string, buyer: DemoBuyer): DemoDelivery {
  const chance = random()
  if (chance < ({ rozetka: 0.55, prom: 0.06 }[marketplace] ?? 0)) return byRozetka(random, buyer, marketplace)
  if (chance > 0.93) return byUkrposhta(random, buyer)
  if (chance > 0.9) return byMeest(random, buyer)
  return chance > 0.85 ? byCourier(random, buyer) : byNovaPoshta(random, buyer)
}
