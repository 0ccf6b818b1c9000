/*
 * Shows a framed screenshot of the order list, in the dark or the light variant to match the theme
 * passed in.
 */
import type { Theme } from '@/core/shell'
import { SectionHead } from '../frame/primitives'
import light from './orders.webp'
import dark from './orders-dark.webp'

/**
 * The fixed width and height let the browser keep the space before the lazy image arrives, so both
 * screenshots should have that ratio.
 */
export function Showcase({ theme }: { theme: Theme }) {
  return (
    <section className="site-section showcase">
      <SectionHead
        label="Робочий день"
        title={
          <>
            Усі майданчики&nbsp;— <span className="kx-grad">в одному вікні</span>
          </>
        }
        lead="Покупця, товар, оплату й посилку видно з одного рядка."
      />
      <div className="showcase-window">
        <img
          src={theme === 'dark' ? dark : light}
          alt="Список замовлень у Kordyx"
          width={1440}
          height={860}
          loading="lazy"
        />
      </div>
    </section>
  )
}
