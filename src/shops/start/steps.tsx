/*
 * Turns the state of the connection wizard into the steps on screen and tells which one is
 * current. `stepsOf` reads the draft and path, works out what is ready, prepares the shared pieces
 * of form and calls the one builder that belongs to the path. Fields and buttons inside the steps
 * get the same wizard object, so what is entered there changes the draft, and the steps follow
 * from it on the next render. `activeStep` goes by the flags of that list, so it must be given the
 * same path.
 */
import type { ReactNode } from 'react'
import { sendEvent } from '@/core/events'
import { KEY_PREFIXES, shownAddress } from '@/core/outside'
import { CHANNELS } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { WizardValuePill } from './ConnectWizardStep'
import type { Wizard } from './useWizard'
import {
  ActionBlock,
  AddressField,
  CabinetLink,
  LoginFields,
  NameField,
  Reassurance,
  SiteFields,
  TokenField,
} from './WizardFields'
import { isSiteReady, isTokenReady, type Path } from './wizard'

export interface Step {
  title: string
  /**
   * Left out where the draft cannot tell, as with installing a module; `activeStep` treats that as
   * still to do.
   */
  isDone?: boolean
  /**
   * An optional step never becomes the active one, done or not.
   */
  isOptional?: boolean
  hint?: ReactNode
  body?: ReactNode
}

/** What the seller does, one after the other, on the way that was chosen. */
export function stepsOf(wizard: Wizard, isPhone: boolean): Step[] {
  const { draft, path } = wizard
  // Stricter than what the button asks for: a Kasta token under 16 characters leaves this false,
  // though `isComplete` already lets it be sent.
  const hasToken = isTokenReady(path, draft.token)
  const hasSite = isSiteReady(draft)
  const { isCabinetOpen } = draft
  const action = <ActionBlock wizard={wizard} />
  // On a phone the shop's name is not asked for along with a token. The OpenCart, OLX and `none`
  // ways place `NameField` themselves and show it on a phone too.
  const token = (
    <>
      <TokenField wizard={wizard} />
      <Reassurance />
      {!isPhone && <NameField wizard={wizard} />}
    </>
  )
  // For ways that end with the token. Rozetka takes `token` alone, because its button belongs
  // below the login fields that follow.
  const tokenAndAction = (
    <>
      {token}
      {action}
    </>
  )
  const siteAndAction = (
    <>
      <SiteFields wizard={wizard} />
      {action}
    </>
  )
  const siteHint = 'Замовлення з сайту прийдуть у Kordyx, залишки складу підуть на сайт за артикулом.'

  // A builder for each path, so that only the chosen way's steps are created. The `Record` type
  // makes the compiler demand an entry when `Path` gains a member.
  const steps: Record<Path, () => Step[]> = {
    // Opening the cabinet completes the first step. Creating a token happens on Prom's side and
    // cannot be seen from here, so the second step counts as done once the cabinet was opened and
    // a full token is in the field. A token pasted without opening the cabinet completes only the
    // third, and the first stays active.
    prom: () => [
      {
        title: 'Відкрийте сторінку токенів Prom',
        isDone: isCabinetOpen,
        hint: 'Кабінет Prom → Налаштування → Управління API-токенами',
        body: (
          <CabinetLink wizard={wizard} href={`${CHANNELS.prom.cabinet}/cms/settings/public_api_tokens`}>
            Відкрити кабінет Prom
          </CabinetLink>
        ),
      },
      {
        title: 'Створіть токен',
        isDone: isCabinetOpen && hasToken,
        hint: 'Заповніть так і натисніть «Створити токен»:',
        body: (
          <div className="kx-buttons">
            <WizardValuePill label="Назва" value="Kordyx" />
            <WizardValuePill label="Доступ" value="Читання та запис — у всіх 5 списках" />
          </div>
        ),
      },
      {
        title: 'Вставте токен сюди',
        isDone: hasToken,
        hint: 'Біля нового токена натисніть «Дивитись» і скопіюйте його. Ми перевіримо одразу.',
        body: tokenAndAction,
      },
    ],
    // The first three steps follow the same flags as Prom's. The login step is done only with both
    // a login and a password, but being optional it does not hold the seller up: with the cabinet
    // opened and a full token, no required step is left.
    rozetka: () => [
      {
        title: 'Відкрийте «Безпека API» Розетки',
        isDone: isCabinetOpen,
        hint: 'Кабінет продавця → Налаштування → Безпека API',
        body: (
          <CabinetLink wizard={wizard} href={`${CHANNELS.rozetka.cabinet}/main/seller/security`}>
            Відкрити кабінет Розетки
          </CabinetLink>
        ),
      },
      {
        title: 'Згенеруйте токен',
        isDone: isCabinetOpen && hasToken,
        hint: 'Натисніть зелену кнопку — зʼявиться токен:',
        body: (
          <div className="kx-buttons">
            <WizardValuePill value="Генерувати API токен" />
            <WizardValuePill label="починається з" value={KEY_PREFIXES.rozetka} />
          </div>
        ),
      },
      {
        title: 'Вставте токен сюди',
        isDone: hasToken,
        hint: 'Скопіюйте токен значком копіювання поруч із ним — так він скопіюється повністю.',
        body: token,
      },
      {
        title: 'Логін і пароль кабінету Розетки',
        isDone: Boolean(draft.login.trim() && draft.password),
        isOptional: true,
        hint: isPhone
          ? 'Для ТТН по замовленнях Розетки. Можна пізніше в Налаштуваннях.'
          : 'За бажанням. Потрібні, щоб виписувати ТТН Нової Пошти по замовленнях Розетки. Можна додати пізніше в Налаштуваннях.',
        body: (
          <>
            <LoginFields wizard={wizard} />
            {action}
          </>
        ),
      },
    ],
    // Nothing in the draft tells whether the keys were created, so both steps hang on `hasSite`
    // and turn done together, when the address and both keys are filled in.
    woo: () => [
      {
        title: 'Створіть ключі в адмінці сайту',
        isDone: hasSite,
        hint: 'WooCommerce → Налаштування → Додатково → REST API → «Додати ключ». Права: «Читання/Запис». Скопіюйте обидва ключі.',
      },
      { title: 'Вставте адресу сайту і ключі', isDone: hasSite, hint: siteHint, body: siteAndAction },
    ],
    // Uses the same fields as WooCommerce: the user name and its key take the places of `firstKey`
    // and `secondKey`.
    magento: () => [
      {
        title: 'Створіть користувача для Kordyx',
        isDone: hasSite,
        hint: 'Адмінка Magento 1 → System → Web Services → SOAP/XML-RPC — Users: новий користувач з доступом до замовлень, товарів і складу. Запамʼятайте імʼя і ключ.',
      },
      { title: 'Вставте адресу сайту, імʼя і ключ', isDone: hasSite, hint: siteHint, body: siteAndAction },
    ],
    // The button stands in the first step because the shop has to exist before the module is
    // installed. Neither step has `isDone`, so the first remains the active one.
    opencart: () => [
      {
        title: 'Створіть магазин у Kordyx',
        hint: 'Для OpenCart і ocStore 2.3 та 3.0 є модуль. Після створення напишіть у підтримку — надішлемо файл і допоможемо встановити.',
        body: (
          <>
            <AddressField wizard={wizard} placeholder="Адреса сайту (необовʼязково)" />
            <NameField wizard={wizard} />
            {action}
          </>
        ),
      },
      {
        title: 'Встановіть модуль в адмінці сайту',
        hint: 'Розширення → Встановлення розширень → файл модуля (.ocmod.zip). Замовлення й скасування надходитимуть самі.',
      },
    ],
    // No token field here: access is granted on OLX's own page, so the name is all there is to
    // fill in before the button.
    olx: () => [
      {
        title: 'Увійдіть в OLX і дозвольте доступ',
        hint: 'Відкриється сторінка OLX: увійдіть у свій акаунт і натисніть «Дозволити». Повідомлення покупців з ваших оголошень зʼявляться в «Чатах».',
        body: (
          <>
            <NameField wizard={wizard} />
            <Reassurance />
            {action}
          </>
        ),
      },
    ],
    // Two steps with separate flags: opening the cabinet moves the seller on to the second, and a
    // token of 16 characters or more completes it.
    kasta: () => [
      {
        title: 'Відкрийте кабінет Kasta',
        isDone: isCabinetOpen,
        hint: `${shownAddress(CHANNELS.kasta.cabinet)} → Settings → General → API`,
        body: (
          <CabinetLink wizard={wizard} href={CHANNELS.kasta.cabinet}>
            Відкрити кабінет Kasta
          </CabinetLink>
        ),
      },
      {
        title: 'Вставте токен сюди',
        isDone: hasToken,
        hint: 'Скопіюйте API-токен повністю. Підтягнемо замовлення, статуси й виписку ТТН; продаж на Kasta списує спільний склад.',
        body: tokenAndAction,
      },
    ],
    // There is no cabinet link on this way, so `isCabinetOpen` could not be set from here; both
    // steps go by the key alone.
    epicentr: () => [
      {
        title: 'Знайдіть ключ у кабінеті Епіцентру',
        isDone: hasToken,
        hint: `Кабінет продавця Епіцентр → Інтеграції / API. Ключ починається з ${KEY_PREFIXES.epicentr}`,
      },
      {
        title: 'Вставте ключ сюди',
        isDone: hasToken,
        hint: 'Підтягнемо замовлення, статуси й виписку ТТН. Залишки й ціни на Епіцентр — через прайс-фід, налаштуєте потім.',
        body: tokenAndAction,
      },
    ],
    // The only way without the `action` block. Its buttons leave the wizard's own form: one opens
    // the shop's settings, the other sends an event asking for help with connecting.
    else: () => [
      {
        title: 'Інші площадки — у налаштуваннях магазину',
        hint: 'Instagram, Telegram, Viber, а також сайт через фід товарів чи свій API підключаються в картці магазину: створіть його і оберіть потрібне.',
        body: (
          <div className="kx-buttons">
            <Button size="lg" kind="selected" onClick={wizard.openSettings}>
              Відкрити налаштування магазину
            </Button>
            <Button size="lg" onClick={() => sendEvent('onb-callback', { topic: 'connect' })}>
              Допоможіть підключити
            </Button>
          </div>
        ),
      },
    ],
    // These describe how one can work without a marketplace and are not tasks, hence no `isDone`.
    // The link in the last one calls `choose('site')`, after which the path is whatever engine the
    // draft holds, WooCommerce unless another was picked.
    none: () => [
      { title: 'Заводите товари самі', hint: 'Назва, фото, ціна і залишок — вручну або з Excel-файлу.' },
      {
        title: 'Продаєте де завгодно',
        hint: 'Склад, замовлення з Instagram і Telegram, ТТН Нової Пошти та своя вітрина з посиланням працюють без маркетплейсу.',
      },
      {
        title: 'Маркетплейс — коли захочете',
        hint: 'Prom чи Розетку підключите пізніше в Налаштуваннях — товари не загубляться.',
        body: (
          <>
            <NameField wizard={wizard} />
            <p className="start-aside">
              Є свій сайт на WooCommerce, OpenCart чи Magento?{' '}
              <button type="button" className="kx-op-link" onClick={() => wizard.choose('site')}>
                Підключити сайт →
              </button>
            </p>
            {action}
          </>
        ),
      },
    ],
  }
  return steps[path]()
}

/** The first thing that is still to do; with everything done, the first of all. */
export function activeStep(path: Path, steps: Step[]): number {
  // No step is to be marked as current on this way; without this line the first would be, as none
  // of them is done.
  if (path === 'none') return -1
  // `findIndex` gives -1 when nothing required is left, and `Math.max` turns that into 0. For
  // Prom, flags of true, false, false give 1; three times true gives 0.
  return Math.max(
    0,
    steps.findIndex((step) => !step.isDone && !step.isOptional),
  )
}
