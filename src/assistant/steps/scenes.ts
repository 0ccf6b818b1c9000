/*
 * Turns the onboarding state into the one scene that the assistant shows. `onboardingScene` gets
 * the step from currentStep, finds its builder in SCENES, and uses afterSetup when no step is
 * left. The builders return plain data, and what a press does is left to codes such as 'skip:np'.
 * They work from the state and the setting alone, except that wow also looks at the stored user.
 * FILM_SCENE stands apart from this path and depends on no state.
 */
import { storedUser } from '@/core/session'
import { currentStep, type OnboardingState, type OnboardingStep } from '../onboarding'
import { connectScene } from './connectScene'
import { type AssistantScene, addressed, type SceneSetting } from './scene'

type Scene = (state: OnboardingState, setting: SceneSetting) => AssistantScene

/**
 * This step has up to two screens: a greeting with two ways to begin, then a question about where
 * the client sells.
 */
const intro: Scene = ({ answers, context }, { quiet }) => {
  // While `quiet` is set the greeting and its clip are passed over, so the question comes up even
  // without a mode.
  if (!answers?.mode && !quiet)
    return {
      mood: 'happy',
      clip: [0, 12],
      title: context?.name ? `Привіт, ${context.name}! Я Блимаш` : 'Привіт! Я Блимаш',
      text: 'Ваш помічник у Kordyx. Допоможу зібрати замовлення, склад і гроші з усіх майданчиків в одному місці. З чого почнемо?',
      choices: [
        { icon: 'tour', title: 'Покажи, що вміє Kordyx', sub: 'Екскурсія з відео · 3 хв', go: 'tour:start' },
        { icon: 'setup', title: 'Налаштуймо мій магазин', sub: 'Покроково · 5 хв', go: 'mode:setup' },
      ],
    }
  // Someone who named a marketplace at signup isn't offered «Без маркетплейсу» or «Ще не продаю»,
  // but gets «Інший майданчик» instead.
  if (context?.signup_seller === 'mp')
    return {
      mood: 'happy',
      title: 'Prom чи Розетка?',
      text: 'Ви вказали, що продаєте на маркетплейсі. Який підключимо першим?',
      actions: [
        ['Prom', 'ans:prom', true],
        ['Розетка', 'ans:rozetka'],
        ['Обидва', 'ans:both'],
        ['Інший майданчик', 'ans:other'],
      ],
    }
  // The words after 'ans:' are the same ones that connectScene compares `has_shop` with, such as
  // 'none', 'want' and 'rozetka', so the two lists have to agree.
  return {
    mood: 'happy',
    title: 'Де ви зараз продаєте?',
    text: 'Від цього залежить, що підключимо першим.',
    actions: [
      ['Prom', 'ans:prom', true],
      ['Розетка', 'ans:rozetka'],
      ['Prom і Розетка', 'ans:both'],
      ['Без маркетплейсу', 'ans:none'],
      ['Ще не продаю', 'ans:want'],
    ],
  }
}

const wow: Scene = ({ context }, { isConnected }) => {
  const { products = 0, orders = 0 } = context ?? {}
  // With no connection the text goes by products alone: 57 of them are counted in it, while 0
  // brings the advice to add some. Orders play no part here.
  if (!isConnected)
    return {
      mood: 'wow',
      title: 'ФОП створено!',
      text:
        products > 0
          ? `Товарів: ${products}. Продажі з Instagram чи в точці оформлюйте через «Касу» або ручне замовлення — залишки спишуться самі.`
          : 'Тепер додайте товари — вручну або одним файлом Excel. Далі продажі через «Касу» чи ручне замовлення самі списуватимуть залишки.',
      actions: [
        ['Додати товари', 'page:stock', true],
        ['Відкрити Касу', 'page:pos'],
        ['Далі', 'seen:wow'],
      ],
    }
  // Either count is enough: 0 orders and 57 products still give «Є контакт!», with both numbers in
  // the text.
  const hasData = orders > 0 || products > 0
  // Each marketplace goes on counting by itself until the owner has chosen one stock for all.
  const stock = storedUser()?.stock_sync_enabled
    ? '«Склад» сам списує залишки з усіх майданчиків'
    : 'у «Складі» — залишки з усіх майданчиків'
  return {
    mood: 'wow',
    title: hasData ? 'Є контакт!' : 'Магазин підключено!',
    text: hasData
      ? `Підтягнув ${orders} замовлень і ${products} товарів. В «Огляді» вже видно виручку й прибуток, а ${stock}.`
      : 'Замовлення й товари вже підтягуються — перші зʼявляться за кілька хвилин.',
    actions: [
      ['Показати Огляд', 'page:overview', true],
      ['Далі', 'seen:wow'],
    ],
  }
}

/**
 * Despite its name, the step offers whichever of the two marketplaces is missing. In all four
 * scenes declining sends the same 'skip:rozetka', even where Prom is the one declined.
 */
const rozetka: Scene = ({ has }, { shopId, isConnected }) => {
  // A missing `has` counts as having neither, here and in the next check.
  if (!has?.prom && !has?.rozetka && isConnected)
    return {
      mood: 'happy',
      title: 'Ще один майданчик?',
      text: 'Prom чи Розетка підключаються за 2 хвилини: замовлення з усіх майданчиків — в одному списку, залишки — спільні.',
      actions: [
        ['Підключити Prom', `shop:${shopId}:prom`, true],
        ['Підключити Розетку', `shop:${shopId}:rozetka`],
        ['Не зараз', 'skip:rozetka'],
      ],
    }
  // For a seller with no connection at all, going on without a marketplace is the primary action;
  // in the scene above it was connecting Prom.
  if (!has?.prom && !has?.rozetka)
    return {
      mood: 'think',
      title: 'Захочете на маркетплейс?',
      text: 'Prom чи Розетка підключаються за 2 хвилини: замовлення звідти стануть в один список з вашими продажами, а залишки списуватимуться спільно.',
      actions: [
        ['Поки без маркетплейсу', 'skip:rozetka', true],
        ['Підключити Prom', `shop:${shopId}:prom`],
        ['Підключити Розетку', `shop:${shopId}:rozetka`],
      ],
    }
  // At least one marketplace is there after the two checks above, so `has` can be read without
  // `?.`, and no Prom means that Rozetka is connected.
  if (!has.prom)
    return {
      mood: 'happy',
      title: 'Ще й Prom?',
      text: 'Підключіть його — замовлення й залишки з обох майданчиків будуть в одному списку.',
      actions: [
        ['Підключити Prom', `shop:${shopId}:prom`, true],
        ['Не продаю на Prom', 'skip:rozetka'],
      ],
    }
  // Reached whenever Prom is connected, whatever `has.rozetka` says: which step is due was settled
  // earlier, by currentStep.
  return {
    mood: 'happy',
    title: 'Додамо Розетку?',
    text: 'Замовлення й залишки з обох майданчиків — в одному списку, а товар з Prom викладається на Розетку однією кнопкою.',
    points: ['Один залишок на обох майданчиках', 'Без подвійної роботи з картками'],
    actions: [
      ['Підключити Розетку', `shop:${shopId}:rozetka`, true],
      ['Не продаю на Розетці', 'skip:rozetka'],
    ],
  }
}

/**
 * The Record type asks for a builder for each OnboardingStep, so a new step won't compile until it
 * has a scene here. The order of the keys has no effect on the order of the steps.
 */
const SCENES: Record<OnboardingStep, Scene> = {
  intro,
  connect: connectScene,
  wow,
  rozetka,
  np: (_, { shopId }) => ({
    mood: 'point',
    title: 'Нова Пошта без перемикань',
    text: 'Додайте ключ НП — і накладна виписується прямо із замовлення. Номер сам іде покупцю і на маркетплейс.',
    points: ['ТТН в один клік', 'Друк наклейок пачкою', 'Статус доставки — у замовленні'],
    actions: [
      ['Додати ключ НП', `shop:${shopId}:np`, true],
      ['Не відправляю НП', 'skip:np'],
    ],
  }),
  // Opens the same 'shop:…:np' code as the step before it. Only the skip codes differ, 'skip:np'
  // and 'skip:np_sender', so one can be put off without the other.
  np_sender: (_, { shopId }) => ({
    mood: 'happy',
    title: 'Останній штрих для НП',
    text: 'Один раз оберіть відправника і звідки відправляєте — далі накладна в один клік.',
    actions: [
      ['Обрати відправника', `shop:${shopId}:np`, true],
      ['Пізніше', 'skip:np_sender'],
    ],
  }),
  // The skip code carries the step's own name, while the shop code has a shorter word: 'bank' here
  // and 'auto' for automation.
  payments: (_, { shopId }) => ({
    mood: 'point',
    title: 'Оплата на ваш ФОП',
    text: 'Покупець платить зі свого банку прямо на ваш ФОП — за QR чи посиланням, без комісії. Підключіть monobank або NovaPay — оплата сама позначить замовлення «Оплачено».',
    points: [
      'QR і посилання на оплату — одним натиском у замовленні',
      'Передоплата з наложки — сама, менше відмов на пошті',
      'Без ручної звірки виписок',
    ],
    actions: [
      ['Підключити банк', `shop:${shopId}:bank`, true],
      ['Пізніше', 'skip:payments'],
    ],
  }),
  automation: (_, { shopId }) => ({
    mood: 'happy',
    title: 'Хай працює саме',
    text: 'Статуси замовлень, накладні й чеки можуть ставитись самі — а ви лише пакуєте.',
    actions: [
      ['Налаштувати автоматику', `shop:${shopId}:auto`, true],
      ['Пізніше', 'skip:automation'],
    ],
  }),
}

/**
 * Three scenes in turn for a client with no step left: the tour until it is done, then the film
 * until it is marked as seen, then a plain offer of help.
 */
const afterSetup: Scene = ({ tour, seen, context }) => {
  // Any value but 'done' brings the offer, a missing one included.
  if (tour !== 'done')
    return {
      mood: 'happy',
      title: 'Магазин налаштовано',
      clip: [0, 12],
      text: 'Покажу, що ще вміє Kordyx: AI-картки, аналіз ринку, автоматика. Це 3 хвилини — і ви будете знати, де що лежить.',
      actions: [
        ['Провести екскурсію', 'tour:start', true],
        ['Пізніше', 'tour:later'],
      ],
    }
  // Without a `seen` list the film counts as not seen, and the scene below is shown.
  if (seen?.includes('blymash_intro'))
    return {
      mood: 'right',
      title: addressed(context?.name, 'чим допомогти?'),
      text: 'Питайте про свої продажі, склад чи як щось зробити — відповім за вашими даними.',
      actions: [
        ['Екскурсія по функціях', 'tour:start'],
        ['Хто я і що вмію', 'intro'],
      ],
    }
  // The primary action sends 'seen:blymash_intro', with the very word that the check above looks
  // for in `seen`. With no name known, the title starts with a capital «Я».
  return {
    mood: 'wow',
    title: addressed(context?.name, 'я Блимаш — ось що я вмію'),
    intro: true,
    text: 'Стежу за всім магазином і сам підказую, що зробити. Увімкніть звук — 45 секунд.',
    actions: [
      ['Зрозуміло', 'seen:blymash_intro', true],
      ['Екскурсія по функціях', 'tour:start'],
    ],
  }
}

/**
 * The film on its own, with no name in the title and no offer of the tour. Its button sends
 * 'intro:close', not the code that marks the film as seen.
 */
export const FILM_SCENE: AssistantScene = {
  mood: 'wow',
  title: 'Я Блимаш — ось що я вмію',
  intro: true,
  text: 'Увімкніть звук — 45 секунд.',
  actions: [['Зрозуміло', 'intro:close', true]],
}

export const onboardingScene: Scene = (state, setting) => {
  const step = currentStep(state)
  // For step 'np' and shop 5 this gives the scene whose primary code is 'shop:5:np'.
  return (step ? SCENES[step] : afterSetup)(state, setting)
}
