import type { EchatChannel } from '../connections'

interface EchatTexts {
  brand: 'viber' | 'whatsapp' | 'tiktok'
  title: string
  subtitle: string
  banner: string
  /** Follows the link of the first step. */
  price: string
  steps: string[]
  noEvents: string
  keyLabel: string
  idLabel: string
  question: string
  note: string
}
const FILES_NOTE = 'Лише нові повідомлення. З Kordyx можна надсилати текст, фото й PDF.'

export const ECHAT_TEXTS: Record<EchatChannel, EchatTexts> = {
  'viber-number': {
    brand: 'viber',
    title: 'Viber (номер) · E-chat',
    subtitle: 'Переписки з вашого номера Viber — у Чатах, відповідаєте з Kordyx від свого номера',
    banner: 'Працює на E-chat — сервісі, через який ваш номер Viber зʼєднується з Kordyx.',
    price: ' за цим посиланням — це окремий сервіс, номер Viber коштує близько $30 на місяць, оплата напряму E-chat.',
    steps: [
      '2. У кабінеті E-chat підключіть свій номер Viber.',
      '3. Скопіюйте з кабінету E-chat API-ключ, вставте його нижче разом з номером і натисніть «Підключити».',
      '4. Скопіюйте адресу для подій, що зʼявиться тут, і вставте її в кабінеті E-chat у налаштуваннях вебхука.',
    ],
    noEvents:
      'Подій від E-chat ще не було — перевірте адресу в кабінеті E-chat і напишіть собі у Viber з іншого номера.',
    keyLabel: 'API-ключ E-chat',
    idLabel: 'Номер Viber',
    question: 'Відʼєднати Viber (номер)? Нові повідомлення перестануть приходити, старі переписки лишаться в Чатах.',
    note: FILES_NOTE,
  },
  'whatsapp-number': {
    brand: 'whatsapp',
    title: 'WhatsApp · E-chat',
    subtitle: 'Переписки з вашого номера WhatsApp — у Чатах, відповідаєте з Kordyx від свого номера',
    banner: 'Працює на E-chat — сервісі, через який ваш номер WhatsApp зʼєднується з Kordyx.',
    price: ' за цим посиланням — номер WhatsApp коштує близько $16 на місяць, оплата напряму E-chat.',
    steps: [
      '2. У кабінеті E-chat «Підключити номер WhatsApp» → відскануйте QR у WhatsApp на телефоні.',
      '3. Скопіюйте API-ключ номера, вставте нижче разом з номером і натисніть «Підключити».',
      '4. Скопіюйте адресу для подій, що зʼявиться тут, і вставте її в кабінеті E-chat у налаштуваннях номера (Webhook вхідних/вихідних).',
    ],
    noEvents:
      'Подій від E-chat ще не було — вставте адресу в кабінеті E-chat і напишіть собі у WhatsApp з іншого номера.',
    keyLabel: 'API-ключ номера WhatsApp',
    idLabel: 'Номер WhatsApp',
    question: 'Відʼєднати WhatsApp? Нові повідомлення перестануть приходити, старі переписки лишаться в Чатах.',
    note: FILES_NOTE,
  },
  tiktok: {
    brand: 'tiktok',
    title: 'TikTok · E-chat',
    subtitle: 'Direct і коментарі під відео TikTok — у Чатах, відповідаєте з Kordyx',
    banner:
      'Працює на E-chat — сервісі, через який ваш TikTok зʼєднується з Kordyx. Вхід у TikTok — через його офіційну авторизацію, без паролів.',
    price: ' за цим посиланням (TikTok — близько $16 на місяць, оплата напряму E-chat).',
    steps: [
      '2. У кабінеті E-chat «Підключити акаунт TikTok» → увійдіть у TikTok бізнес-акаунтом і дозвольте доступ.',
      '3. Скопіюйте з кабінету E-chat API-ключ і TikTok ID акаунта, вставте нижче й натисніть «Підключити». Події Kordyx налаштує в E-chat сам.',
    ],
    noEvents: 'Подій ще не було — напишіть собі в Direct з іншого акаунта або залиште коментар під відео.',
    keyLabel: 'API-ключ E-chat',
    idLabel: 'TikTok ID акаунта',
    question:
      'Відʼєднати TikTok? Нові повідомлення й коментарі перестануть приходити, старі переписки лишаться в Чатах.',
    note: 'Обмеження TikTok: першим написати не можна, у Direct відповідь лише текстом. На коментар відповідь іде під відео.',
  },
}
