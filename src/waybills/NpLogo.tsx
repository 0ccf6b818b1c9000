import { CARRIER_ICONS } from '@/core/delivery'

const { src, alt, size: usual } = CARRIER_ICONS.NP
export const NpLogo = ({ size = usual }: { size?: number }) => <img src={src} alt={alt} width={size} height={size} />
