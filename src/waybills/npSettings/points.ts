import type { NpSenderPoint, NpSenderSettings } from '../npSender'

export const withoutPoint = ({ sender_points }: NpSenderSettings, { warehouse_ref }: NpSenderPoint) =>
  (sender_points ?? []).filter((one) => one.warehouse_ref !== warehouse_ref)

/** An extra address becomes the main one, and the main one an extra, in one change. */
export function mainSwappedWith(settings: NpSenderSettings, point: NpSenderPoint): Partial<NpSenderSettings> {
  // It may have been stored by a save whose answer was lost.
  if (settings.sender_warehouse_ref === point.warehouse_ref) return {}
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
    sender_points: [...withoutPoint(settings, point), before],
  }
}
