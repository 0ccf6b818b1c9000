import { BottomSheet } from '../BottomSheet'
import { SwitchRow } from '../screen_kit/pieces'

interface Props {
  hideZero: boolean
  onHideZero: (isHidden: boolean) => void
  hideBlocked: boolean
  onHideBlocked: (isHidden: boolean) => void
  onClose: () => void
}

export const StockSettingsSheet = ({ hideZero, onHideZero, hideBlocked, onHideBlocked, onClose }: Props) => (
  <BottomSheet title="Склад" onClose={onClose}>
    <SwitchRow title="Приховати нульові залишки" isOn={hideZero} onChange={onHideZero} />
    <SwitchRow title="Приховати заблоковані/архівні" isOn={hideBlocked} onChange={onHideBlocked} />
  </BottomSheet>
)
