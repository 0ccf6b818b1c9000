/*
 * Provides the two parts of style mode: free-text wishes with ready-made chips, and a gallery of
 * example styles. Both are controlled by the caller and keep no state. WishFields reports only the
 * field that changed, so the receiver must merge it into the rest. StyleGallery reports the whole
 * new list, in which an empty array stands for the automatic choice.
 */
import { Sparkles } from 'lucide-react'
import { toggled } from '@/core/collections'
import { safeHref } from '@/core/safeLink'
import { useMotionStyles } from '../creativeData'
import type { MotionResearch, MotionWishes } from '../generation'
import { Group, ReadState, Tile } from '../hub/parts'

/**
 * Each key names a property of the wishes, used for both reading and writing. Only 'show' can have
 * its examples replaced, by facts from the research.
 */
const MOTION_WISH_FIELDS = [
  {
    key: 'show',
    label: 'Що обовʼязково показати',
    hint: 'Характеристики, які точно мають бути в ролику',
    examples: ['48 годин роботи', 'шумозаглушення', 'два мікрофони в комплекті', 'водозахист IP67', 'легкий — 11 г'],
  },
  {
    key: 'pain',
    label: 'Яку проблему вирішує',
    hint: 'Що дратує покупця без цього товару',
    examples: [
      'звук з телефона шипить на вулиці',
      'дроти заважають у кадрі',
      'батарея сідає посеред дня',
      'не видно в темряві',
    ],
  },
  {
    key: 'offer',
    label: 'Заклик / пропозиція',
    hint: 'На що закликаємо: знижка, подарунок, швидка доставка',
    examples: ['знижка 27 %', 'відправка сьогодні', 'оплата при отриманні', 'подарунок до замовлення'],
  },
  {
    key: 'audience',
    label: 'Для кого',
    hint: 'Необовʼязково — кому найбільше підходить',
    examples: ['блогери і стрімери', 'водії', 'мами з малюками', 'геймери'],
  },
] as const
/**
 * Applied twice: the input's maxLength stops typing, while text set by a chip bypasses that and
 * has to be cut in withChip.
 */
const WISH_LIMIT = 160
/**
 * The gallery keeps the end of the list, so a fifth style pushes out the first instead of being
 * refused. The button label in the order form has a plural for up to four.
 */
const MOST_STYLES = 4

/**
 * A chip already found anywhere in the text changes nothing, so a second click is harmless.
 * Otherwise it is added after a comma, and the result is cut to the limit: a wish of 155
 * characters has room for the comma, the space and 3 letters of the chip.
 */
const withChip = (wish: string, chip: string) =>
  wish.includes(chip) ? wish : (wish ? `${wish}, ${chip}` : chip).slice(0, WISH_LIMIT)

export function WishFields({
  wishes,
  research,
  onChange,
}: {
  wishes: MotionWishes
  research?: MotionResearch
  onChange: (change: MotionWishes) => void
}) {
  // Up to five distinct features that the research used; the empty array in flatMap drops blank
  // ones. Without research the Set is empty, and the fixed examples are shown instead.
  const facts = [...new Set(research?.used?.flatMap(({ feature_uk }) => feature_uk || []))].slice(0, 5)
  return (
    <Group label="Що сказати в ролику" note="заповніть, що важливо, або залиште порожнім">
      <div className="ah-brief">
        {MOTION_WISH_FIELDS.map(({ key, label, hint, examples }) => (
          <Group key={key} label={label} note={hint}>
            <div className="ah-chips">
              {(key === 'show' && facts.length > 0 ? facts : examples).map((chip) => (
                <button
                  key={chip}
                  type="button"
                  title="Додати в рядок"
                  onClick={() => onChange({ [key]: withChip(wishes[key] ?? '', chip) })}
                >
                  + {chip}
                </button>
              ))}
            </div>
            <input
              className="ah-input"
              aria-label={label}
              maxLength={WISH_LIMIT}
              placeholder="Напишіть своє або залиште порожнім — ШІ візьме з картки товару"
              value={wishes[key] ?? ''}
              onChange={({ target }) => onChange({ [key]: target.value })}
            />
          </Group>
        ))}
      </div>
    </Group>
  )
}

/**
 * The automatic tile does not depend on the request, so it can be picked while styles load or
 * after a failure. Posters are expected beside the videos, under the same name with .jpg. The
 * clips are muted because browsers otherwise block autoplay.
 */
export function StyleGallery({ chosen, onChange }: { chosen: string[]; onChange: (styles: string[]) => void }) {
  const read = useMotionStyles()
  return (
    <Group label="Стиль" note="натисніть приклад — можна кілька; кожен стиль — окремий ролик">
      <ReadState read={read} />
      <div className="ah-tiles ah-motion-styles">
        <Tile isChosen={chosen.length === 0} onClick={() => onChange([])}>
          <Sparkles size={22} aria-hidden="true" />
          <b>Авто</b>
          <small>ШІ підбере 3 стилі під товар — тест покаже, що продає</small>
        </Tile>
        {read.data?.styles.map(({ key, label, example }) => (
          <Tile
            key={key}
            isChosen={chosen.includes(key)}
            onClick={() => onChange(toggled(chosen, key).slice(-MOST_STYLES))}
          >
            <video
              src={safeHref(example)}
              poster={safeHref(example.replace(/\.mp4$/, '.jpg'))}
              muted
              loop
              autoPlay
              playsInline
            />
            <b>{label}</b>
          </Tile>
        ))}
      </div>
    </Group>
  )
}
