import type { NpCabinetAddress, NpSenderPointOption } from './npSender'

interface Props {
  points: readonly NpSenderPointOption[]
  extras: readonly NpCabinetAddress[]
}

/** The choices of a `select` for where a parcel leaves from. */
export const SenderPointOptions = ({ points, extras }: Props) => (
  <>
    {points.map((point) => (
      <option key={point.value} value={point.value}>
        {point.label}
      </option>
    ))}
    {extras.length > 0 && (
      <optgroup label="Адреси з кабінету Нової Пошти">
        {extras.map(({ Ref, Description }) => (
          <option key={Ref} value={Ref}>
            {Description || Ref}
          </option>
        ))}
      </optgroup>
    )}
  </>
)
