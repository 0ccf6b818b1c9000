/*
 * Lets the user choose one of the available video templates and shows the product's price beside
 * the heading. The chosen key is held by the caller: a click reports it through onChoose, and the
 * template prop marks the tile.
 */
import { adsFormatUah } from '../adsFormat'
import type { MotionOptions } from '../generation'
import { Group, Tile } from '../hub/parts'

/**
 * Matched to templates by key. The list of tiles comes from the options, so an entry here does not
 * make a template appear, and a template without an entry gets an empty description.
 */
const MOTION_TEMPLATE_HINTS: Record<string, string> = {
  kit: 'Моушн-графіка з самим товаром: стиль під товар, до 3 роликів різних стилів — тест покаже, який продає',
  auto: 'Шаблон підбираємо під найсильнішу ідею ролика: мрія, біль, POV, до і після або ціна',
  story: 'Сцени з життя: проблема, поява товару, результат. AI-кадри під ваш товар. ~20 с',
  dream: '«Уяви…»: бажане життя, товар — ключ до нього. Плавні переходи. ~20 с',
  pov: 'Від першої особи: камера в руці, швидкі склейки, мем-титри. ~19 с',
  before_after: 'Шторка «до / після»: було погано — стало добре. ~17 с',
  price_shock: 'Хук, стара ціна закреслюється, нова «падає» з ефектом. ~15 с',
  three_reasons: 'Хук і три сцени з життя з товаром: що він змінює для покупця. ~18 с',
  versus: 'Звичайна річ підводить — ваш товар рятує: справжні фото на 3D-сцені, цифри-герої. ~18 с',
  studio: 'Вітрина товару на 3D-подіумі: справжні ракурси, вигоди, цифри. ~16 с',
  live: 'Справжнє відео з вашим товаром: ШІ знімає 4–6 кадрів за вашими фото, монтаж під біт. До 2 на добу · ~6 хв',
}

export function MotionTemplatePicker({
  options,
  template,
  onChoose,
}: {
  options: MotionOptions
  template?: string
  onChoose: (key: string) => void
}) {
  const { price, old_price, templates } = options
  // Without a current price there is no note, even if an old price exists. An old price of 0 or
  // none is skipped: 1200 and 900 give both sums joined by an arrow, 900 alone gives just itself.
  const prices = price ? [old_price, price].flatMap((sum) => (sum ? adsFormatUah(sum) : [])).join(' → ') : null
  return (
    <Group label="Шаблон" note={prices}>
      <div className="ah-tiles ah-templates">
        {templates
          .filter(({ available }) => available)
          .map(({ key, label }) => (
            <Tile
              key={key}
              data-wide={key === 'auto' || key === 'kit'}
              isChosen={key === template}
              onClick={() => onChoose(key)}
            >
              <b>{label}</b>
              <small>{MOTION_TEMPLATE_HINTS[key]}</small>
            </Tile>
          ))}
      </div>
    </Group>
  )
}
