import type { SettingsSectionProps } from '@/core/shell'
import { ShopsScreen } from './ShopsScreen'

/** The shops as a section of the settings. */
export default function ShopsSection({ onClose }: SettingsSectionProps) {
  return <ShopsScreen embedded onClose={onClose} />
}
