import { CARRIER_ICONS } from '@/core/vocab/delivery'

const { src, size: usual } = CARRIER_ICONS.NP
/** Always beside words that name the carrier. */
export const NpLogo = ({ size = usual }: { size?: number }) => <img src={src} alt="" width={size} height={size} />
