import { useChoice } from '@/core/api/useChoices'
import { useShops } from '@/core/shop'
import { readText, writeText } from '@/core/storage'
import { LGToggle } from '@/ui_kit/LGToggle'
import { saveAlwaysInsure } from '../waybillData'
import type { RzdForm } from './form'

/** Whether the parcel is insured: by this form's tick, else as the ФОП always does, else as it was the last time. */
export function useInsurance(shopId: number, form: RzdForm, change: (changed: Partial<RzdForm>) => void) {
  const { shops } = useShops()
  const shop = shops?.find(({ id }) => id === shopId)
  const { value: isAlways, choose } = useChoice(
    `rzd-insure:${shopId}`,
    shop?.rzd_always_insure ?? false,
    (isOn) => saveAlwaysInsure(shopId, isOn),
    { notice: 'Не вдалося зберегти' },
  )
  const isOn = form.isInsured ?? (isAlways || readText('kx_rzd_insurance') === '1')
  return {
    shop,
    isOn,
    isAlways,
    handleTick(isInsured: boolean) {
      change({ isInsured })
      if (!isAlways) writeText('kx_rzd_insurance', isInsured ? '1' : '0')
    },
    handleAlways() {
      void choose(!isAlways)
      change({ isInsured: isAlways ? isOn : null })
    },
  }
}

export const AlwaysInsure = ({
  isAlways,
  handleAlways,
}: Pick<ReturnType<typeof useInsurance>, 'isAlways' | 'handleAlways'>) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the switch inside is its control
  <label
    className="rzd-always"
    title={
      isAlways
        ? 'Галочка ставиться сама в кожній ТТН ROZETKA Delivery цього ФОПа. Натисніть, щоб вимкнути.'
        : 'Ставити галочку страхування самостійно в кожній новій ТТН цього ФОПа'
    }
  >
    <LGToggle on={isAlways} onChange={handleAlways} ariaLabel="Завжди страхувати" />
    Завжди страхувати
  </label>
)
