import { errorText, isOffline } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { safeAppHref } from '@/core/safeLink'
import { themeClass } from '@/core/theme'
import { BrandMark } from '@/ui_kit/BrandMark'
import { Button } from '@/ui_kit/Button'
import { injectDesignCss } from '@/ui_kit/designCss'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loading } from '@/ui_kit/Loaded'
import { answerConsent, useConsentRequest } from './access/accessData'
import './sectionParts.css'
import './access/access.css'

injectDesignCss()

const failureText = (problem: unknown, otherwise: string) =>
  problem ? (isOffline(problem) ? 'Немає звʼязку — спробуйте ще раз' : errorText(problem, otherwise)) : null

/** Where an outside assistant sends the owner to ask for reading access. */
export default function OAuthConsentPage() {
  const req = new URLSearchParams(location.search).get('req') ?? ''
  const { data: request, error: readFailure } = useConsentRequest(req)
  const { write, isBusy, failure } = useWrite({ staysBusy: true })
  const error = failureText(readFailure, 'Посилання недійсне') ?? failureText(failure, 'Не вдалося')
  const name = request?.client_name || 'ШІ-асистент'

  const answer = (deny: boolean) =>
    write(async () => {
      // The assistant chooses this address: a script in it would run with the owner's session.
      const address = safeAppHref((await answerConsent(req, deny)).redirect)
      if (!address) throw new Error('Не вдалося повернутися до асистента: його адреса недійсна')
      location.assign(address)
    })

  return (
    <main className={`${themeClass()} access-consent`}>
      <div className="kx-card settings-stack">
        <BrandMark size={16} />
        <h1>Підключити {name} до Kordyx?</h1>
        <ErrorNote error={error} isStill />
        {!error && !request && <Loading text="Перевіряю…" />}
        {!error && request && (
          <>
            <p>
              {name} зможе <b>лише читати</b> дані вашого акаунта (усі ФОПи): продажі й прибуток, склад і що докупити,
              викуп посилок, проблеми з ТТН, оплатами й підключеннями. Змінювати замовлення, товари чи налаштування — не
              зможе.
            </p>
            <p className="settings-quiet">
              Кожен запит буде в «Журналі дій». Відключити — будь-коли: Налаштування → «Claude і ChatGPT».
              {request.redirect_host && ` Після згоди повернемо вас на ${request.redirect_host}.`}
            </p>
            <div className="settings-wrap">
              <Button size="lg" kind="primary" isBusy={isBusy} busyLabel="Підключаю…" onClick={() => answer(false)}>
                Дозволити
              </Button>
              <Button size="lg" kind="ghost" disabled={isBusy} onClick={() => answer(true)}>
                Скасувати
              </Button>
            </div>
          </>
        )}
      </div>
    </main>
  )
}
