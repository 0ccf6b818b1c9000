/*
 * Edits one preset: usePresetForm holds the unsaved choices, and PresetPanel draws the fields over
 * them with the buttons to save or give up. READER decides which fields appear: waybill options
 * for a preset whose text nobody reads, otherwise a message with a live preview. Each field
 * reports just what changed through onChange, and saving sends those changes for the preset's key.
 */
import { keysOf } from '@/core/collections'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { useRecordForm } from '@/ui_kit/useRecordForm'
import { presetSettings, savePreset, settingsOf } from '../automationData'
import {
  describeRatingFilter,
  describeWaybillOptions,
  fillSampleValues,
  hasCustomWaybillOptions,
  hasRatingFilter,
} from '../describe'
import { BuyerRatingCondition } from '../options/BuyerRatingCondition'
import { WaybillOptionsBlock } from '../options/WaybillOptionsBlock'
import { ChatBubblePreview, OptionRow } from '../parts/pieces'
import { VariableTextArea } from '../parts/VariableTextArea'
import type { PresetKey, PresetSettings } from '../records'
import { RULE_DELAYS } from '../rule'

/**
 * Shows only what departs from the defaults: with no rating filter and no custom waybill options
 * it renders nothing.
 */
export const WaybillSummary = ({ preset: { filters, ttn } }: { preset: PresetSettings }) => (
  <>
    {hasRatingFilter(filters) && <p>Лише: {describeRatingFilter(filters).join(' · ')}</p>}
    {hasCustomWaybillOptions(ttn) && <p>Накладна: {describeWaybillOptions(ttn)}</p>}
  </>
)

const FIELD_NAMES = {
  text: 'Текст',
  delay: 'Коли надсилати',
  percent: 'Скільки просити наперед, %',
  filters: 'Для яких замовлень',
  ttn: 'Накладна',
}

/**
 * Only the two nested fields need wording of their own; text, delay and percent give undefined
 * here. The casts rely on the field name matching the type of its value.
 */
const textOf = (field: string, value: unknown) => {
  if (field === 'filters') return describeRatingFilter(value as PresetSettings['filters']).join(' · ')
  return field === 'ttn' ? describeWaybillOptions(value as PresetSettings['ttn']) : undefined
}

/** What has been chosen in a preset's panel and is not saved yet. */
export const usePresetForm = (presetKey: PresetKey, preset: PresetSettings | undefined) =>
  useRecordForm(presetSettings(presetKey), settingsOf(preset), {
    names: FIELD_NAMES,
    textOf,
    otherwise: 'Не вдалося зберегти',
    // Only the changes are sent, not the whole record, so fields that were not touched are not
    // written back.
    send: (_, changes) => savePreset(presetKey, changes),
  })

/** Who reads what it writes. */
const READER: Record<PresetKey, 'buyer' | 'seller' | 'nobody'> = {
  buyer_ttn: 'buyer',
  arrived_3d: 'buyer',
  prepay_qr: 'buyer',
  thanks: 'buyer',
  refused_alert: 'seller',
  returned_alert: 'seller',
  canceled_alert: 'seller',
  auto_ttn: 'nobody',
}

interface PanelProps {
  presetKey: PresetKey
  /**
   * The form is created by whoever renders the panel and passed in, so the unsaved choices belong
   * to that component and not to the panel.
   */
  settings: ReturnType<typeof usePresetForm>
}
export function PresetPanel({ presetKey, settings }: PanelProps) {
  const { form: shown, isTyped, change, giveUp, save, isBusy } = settings
  // Both candidates are components defined once at module level and share FieldsProps. Defining
  // them inside the panel would give them a new identity on each render, and React would remount
  // the inputs while someone types.
  const Fields = READER[presetKey] === 'nobody' ? WaybillFields : MessageFields
  return (
    <div className="auto-stack">
      <AccountFieldset>
        <Fields presetKey={presetKey} shown={shown} onChange={change} />
        <div className="auto-line">
          <Button kind="primary" isBusy={isBusy} busyLabel="Зберігаю…" disabled={!isTyped} onClick={() => save()}>
            Зберегти
          </Button>
          {isTyped && (
            <Button kind="ghost" onClick={giveUp}>
              Скасувати
            </Button>
          )}
        </div>
      </AccountFieldset>
    </div>
  )
}

interface FieldsProps {
  presetKey: PresetKey
  shown: PresetSettings
  /**
   * Takes only the top-level fields that changed. A nested object has to be given whole, so
   * filters and ttn are spread from their old value before the new part is laid over it.
   */
  onChange: (fields: PresetSettings) => void
}

/**
 * The empty defaults let a preset without saved filters or options be edited. Without the spread
 * in the handlers, changing one condition would drop the others.
 */
const WaybillFields = ({ shown: { filters = {}, ttn = {} }, onChange }: FieldsProps) => (
  <>
    <div className="auto-box">
      <b>Для яких замовлень</b>
      <BuyerRatingCondition
        conditions={filters}
        verbs={['Створювати', 'Не створювати']}
        onChange={(fields) => onChange({ filters: { ...filters, ...fields } })}
      />
      <p className="kx-hint">
        Не підійшло — ТТН не створюю, замовлення лишається «Без ТТН», а в журналі видно чому. Задачі не буде.
      </p>
    </div>
    <WaybillOptionsBlock defaultOpen options={ttn} onChange={(fields) => onChange({ ttn: { ...ttn, ...fields } })} />
  </>
)

/**
 * The segments work with strings while the preset keeps a number: picking '50' reports { percent:
 * 50 }. With no percent stored, 30 is displayed but not recorded as a change until someone picks a
 * share.
 */
const SHARES = [
  ['30', '30%'],
  ['50', '50%'],
  ['100', 'Вся сума'],
] as const
/**
 * Built from RULE_DELAYS, so a delay added there is offered here too.
 */
const DELAYS = keysOf(RULE_DELAYS).map((key) => [key, RULE_DELAYS[key].label] as const)

/**
 * The share to ask for appears for prepay_qr alone; the other message presets have just the text
 * and the delay. The preview is filled from the unsaved text, so it follows the typing.
 */
function MessageFields({ presetKey, shown, onChange }: FieldsProps) {
  const isAlert = READER[presetKey] === 'seller'
  return (
    <div className="auto-columns">
      <div className="auto-stack">
        {presetKey === 'prepay_qr' && (
          <OptionRow caption="Скільки просити наперед">
            <GlassSeg<string>
              size="sm"
              options={SHARES}
              value={String(shown.percent ?? 30)}
              onChange={(share) => onChange({ percent: Number(share) })}
            />
          </OptionRow>
        )}
        <VariableTextArea value={shown.text} onChange={(text) => onChange({ text })} />
        <OptionRow caption="Коли надсилати">
          <GlassSeg size="sm" options={DELAYS} value={shown.delay} onChange={(delay) => onChange({ delay })} />
        </OptionRow>
      </div>
      <div className="auto-stack">
        <h3 className="auto-caption">{isAlert ? 'Ви отримаєте' : 'Покупець побачить'}</h3>
        <ChatBubblePreview who={isAlert ? 'Kordyx' : undefined} text={fillSampleValues(shown.text)} />
      </div>
    </div>
  )
}
