/*
 * Chooses the scene of the connect step from the seller's answer, whether a shop exists and
 * whether the page is on a phone. Scenes that need nothing from the state are constants; those for
 * Prom and Rozetka are built on each call, as they carry the client's name or the shop's id. The
 * checks run in order, so an earlier match hides all that follows.
 */
import { SITE_HOST } from '@/core/ownPages'
import type { OnboardingState } from '../onboarding'
import { type AssistantScene, addressed, type SceneAction, type SceneSetting } from './scene'

/**
 * Ends a sentence that the scene begins, hence the lower case at its start. It closes with a full
 * stop, so `way` can follow it directly.
 */
const KEY_IS = 'окремий «пропуск» лише для Kordyx, пароль ми не бачимо.'
const POINTS = ['Замовлення й товари підтягнуться самі', 'Нічого не зміниться у вашому кабінеті']
const DO_IT_FOR_ME: SceneAction = ['Не виходить — зробіть за мене', 'callback:connect']

const WITHOUT_MARKETPLACE: AssistantScene = {
  mood: 'happy',
  title: 'Продаєте самі — теж підходить',
  text: 'Instagram, сайт чи точка: створіть ФОП у Kordyx — і товари, залишки, накладні НП і чеки будуть в одному місці.',
  points: ['Каса для продажу в точці', 'Товари з Excel за хвилину', 'Маркетплейс підключите, коли захочете'],
  actions: [['Почати без маркетплейсу', 'wizard:none', true]],
}
const NOT_SELLING_YET: AssistantScene = {
  mood: 'think',
  title: 'Почнемо разом',
  text: 'Відкрити магазин на Prom чи Розетці — реєстрація і перевірка ФОП, зазвичай 1–3 дні. Пройдемо це з вами по телефону, а поки можна вести товари й продажі тут.',
  actions: [
    ['Допоможіть відкрити магазин', 'callback:create_shop', true],
    ['Почати без маркетплейсу', 'wizard:none'],
  ],
}
const OTHER_MARKETPLACE: AssistantScene = {
  mood: 'point',
  title: 'Kasta, Епіцентр чи OLX',
  text: `Оберіть свій майданчик у вікні підключення і вставте ключ — підказка, де його взяти, там же. Ключ — ${KEY_IS}`,
  actions: [DO_IT_FOR_ME],
}
const BETTER_ON_COMPUTER: AssistantScene = {
  mood: 'point',
  title: 'Краще з компʼютера',
  text: `Ключ доступу з кабінету маркетплейса зручніше копіювати на компʼютері: відкрийте ${SITE_HOST} — це 2 хвилини. Або ми зателефонуємо й підключимо разом.`,
  actions: [
    ['Подзвоніть мені', 'callback:connect', true],
    ['Продовжу на телефоні', 'mobile-ok'],
  ],
}

/**
 * `whom` goes after «підключимо» and `whose` after «ключ доступу»: Prom stays the same, while
 * Rozetka needs two different endings. `key` goes into the action codes.
 */
const PROM = {
  key: 'prom',
  whom: 'Prom',
  whose: 'Prom',
  way: '«Відкрити кабінет Prom» у вікні зліва → створіть ключ з доступом «Читання та запис» → вставте його.',
}
const ROZETKA = {
  key: 'rozetka',
  whom: 'Розетку',
  whose: 'Розетки',
  way: 'Кабінет продавця → Налаштування → API → створіть ключ і вставте його у вікно зліва.',
}

export function connectScene({ answers, has, context }: OnboardingState, setting: SceneSetting): AssistantScene {
  const sells = answers?.has_shop
  if (sells === 'none') return WITHOUT_MARKETPLACE
  if (sells === 'want') return NOT_SELLING_YET
  // Once a shop exists, 'other' falls through and ends, past the phone check, in the last scene
  // with Prom first.
  if (sells === 'other' && !has?.shop) return OTHER_MARKETPLACE
  // Stands after the answers above, so those sellers get their own scene on a phone too.
  if (setting.mobile && !setting.mobileContinue) return BETTER_ON_COMPUTER

  // Only 'rozetka' swaps the pair. For 'both', or with no answer, Prom is the target.
  const [target, other] = sells === 'rozetka' ? [ROZETKA, PROM] : [PROM, ROZETKA]
  if (!has?.shop)
    return {
      mood: 'point',
      title: addressed(context?.name, `підключимо ${target.whom}`),
      text: `Потрібен ключ доступу ${target.whose} — ${KEY_IS} ${target.way}`,
      points: POINTS,
      actions: [DO_IT_FOR_ME],
    }
  // A shop exists by now, so the codes name it: for shop 5 and a seller on Rozetka,
  // 'shop:5:rozetka' comes first and 'shop:5:prom' second.
  return {
    mood: 'point',
    title: addressed(context?.name, `ФОП є — підключимо ${target.whom}`),
    text: `Без підключення замовлення й товари не підтягнуться. Відкрийте налаштування ФОПа і вставте ключ доступу ${target.whose} — ${KEY_IS}`,
    points: POINTS,
    actions: [
      [`Підключити ${target.whom}`, `shop:${setting.shopId}:${target.key}`, true],
      [`Підключити ${other.whom}`, `shop:${setting.shopId}:${other.key}`],
      ['Продаю без маркетплейсу', 'ans:none'],
      ['Зробіть за мене', 'callback:connect'],
    ],
  }
}
