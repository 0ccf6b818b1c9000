/** An address that parcels leave from, beside the main one. */
export interface NpSenderPoint {
  city_ref: string
  city_name: string
  warehouse_ref: string
  warehouse_name: string
}
/** Who sends a ФОП's Nova Poshta parcels, from where, and its usual parcel. What else the server keeps goes back as it came. */
export interface NpSenderSettings {
  sender_ref?: string | null
  sender_name?: string | null
  sender_city_ref?: string | null
  sender_city_name?: string | null
  sender_warehouse_ref?: string | null
  sender_warehouse_name?: string | null
  /** An address of the Nova Poshta cabinet; when set, it is the main one in place of the branch. */
  sender_address_ref?: string | null
  sender_contact_ref?: string | null
  sender_contact_name?: string | null
  sender_phone?: string | null
  sender_points?: NpSenderPoint[] | null
  /** "14:00": what is made later is sent tomorrow. */
  send_cutoff?: string | null
  default_weight?: string | number | null
  default_length?: number | string | null
  default_width?: number | string | null
  default_height?: number | string | null
}
/** An address of the sender in the Nova Poshta cabinet. */
export interface NpCabinetAddress {
  Ref: string
  Description?: string
  CityRef?: string
}
export interface NpSenderPointOption {
  value: string
  warehouseRef: string
  cityRef: string
  label: string
  main: boolean
}

export const placeName = (...names: (string | null | undefined)[]) => names.filter(Boolean).join(', ')

/** Whether waybills can be made with these settings. */
export const isSenderReady = (settings: NpSenderSettings | null | undefined): settings is NpSenderSettings =>
  Boolean(
    settings?.sender_ref &&
      settings.sender_contact_ref &&
      (settings.sender_warehouse_ref || settings.sender_address_ref),
  )

/** Where parcels can be sent from, the main address first. */
export function npSenderPoints(settings: NpSenderSettings | null | undefined): NpSenderPointOption[] {
  if (!settings) return []
  const options: NpSenderPointOption[] = []
  const main = settings.sender_address_ref || settings.sender_warehouse_ref
  if (main)
    options.push({
      value: main,
      warehouseRef: settings.sender_warehouse_ref || main,
      cityRef: settings.sender_city_ref || '',
      label: `${placeName(settings.sender_city_name, settings.sender_warehouse_name) || 'Основна адреса'} (основна)`,
      main: true,
    })
  for (const { city_ref, city_name, warehouse_ref, warehouse_name } of settings.sender_points ?? [])
    if (warehouse_ref && city_ref && !options.some(({ value }) => value === warehouse_ref))
      options.push({
        value: warehouse_ref,
        warehouseRef: warehouse_ref,
        cityRef: city_ref,
        label: placeName(city_name, warehouse_name) || warehouse_ref,
        main: false,
      })
  return options
}

/** Addresses that only the Nova Poshta cabinet knows. A single one there is the main address under another ref. */
export function extraSenderPoints(
  addresses: readonly NpCabinetAddress[] | null | undefined,
  options: readonly NpSenderPointOption[],
): NpCabinetAddress[] {
  if (!Array.isArray(addresses) || addresses.length < 2) return []
  return addresses.filter(({ Ref }) => Ref && !options.some(({ value }) => value === Ref))
}

/** Where the parcel leaves from: the address that somebody chose, as long as it is one of the ФОП that sends. */
export function sendingAddress(
  chosen: string | null,
  options: readonly NpSenderPointOption[],
  extras: readonly NpCabinetAddress[],
): string {
  const isKnown = options.some(({ value }) => value === chosen) || extras.some(({ Ref }) => Ref === chosen)
  return (isKnown && chosen) || options.find(({ main }) => main)?.value || ''
}

export function senderCityRef(
  ref: string,
  options: readonly NpSenderPointOption[],
  extras: readonly NpCabinetAddress[],
  settings: NpSenderSettings | null | undefined,
): string {
  const option = options.find(({ value }) => value === ref)
  if (option) return option.cityRef
  return extras.find(({ Ref }) => Ref === ref)?.CityRef || settings?.sender_city_ref || ''
}
