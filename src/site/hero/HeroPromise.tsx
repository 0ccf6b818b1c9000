import { Sparkles } from 'lucide-react'

export const HERO_SIGNUP_LABEL = 'Почати з Блимашем'

/** `isShown`: the pre-rendered copy has these on the screen already, so they must not fade in again. */
export function HeroPromise({ isShown = false }: { isShown?: boolean }) {
  const shown = { 'data-shown': isShown || undefined }
  return (
    <>
      <p className="hero-badge" {...shown}>
        <Sparkles size={14} />
        CRM для продавців Prom, Rozetka, Епіцентру й Kasta
      </p>
      <h1 className="kx-hero-h1" {...shown}>
        Блимаш помічає все, що горить, <br />
        <span className="kx-grad">ви натискаєте одну кнопку</span>
      </h1>
      <p className="hero-lead" {...shown}>
        Помічник усередині CRM сам нагадує про посилки у відділенні, чеки, повернення, чати, залишки й знижки. А всі
        замовлення Prom, Rozetka, Епіцентру й Kasta стоять в одному вікні.
      </p>
    </>
  )
}
