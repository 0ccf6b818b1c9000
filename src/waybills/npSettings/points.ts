import type { NpSenderPoint, NpSenderSettings } from '../npSender'

/** An extra address becomes the main one, and the main one an extra, in one change. */
export function mainSwappedWith(settings: NpSenderSettings, point: NpSenderPoint): Partial<NpSenderSettings> {
  const others = (settings.sender_points ?? []).filter(({ warehouse_ref }) => warehouse_ref !== point.warehouse_ref)
  const before: NpSenderPoint = {
    city_ref: settings.sender_city_ref ?? '',
    city_name: settings.sender_city_name ?? '',
    warehouse_ref: settings.sender_warehouse_ref ?? '',
    warehouse_name: settings.sender_warehouse_name ?? '',
  }
  return {
    sender_city_ref: point.city_ref,
    sender_city_name: point.city_name,
    sender_warehouse_ref: point.warehouse_ref,
    sender_warehouse_name: point.warehouse_name,
    sender_address_ref: null,
    sender_points: [...others, before],
  }
}
