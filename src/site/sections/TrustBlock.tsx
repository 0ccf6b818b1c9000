/*
 * Lists the data-safety promises as an icon and a title, with the longer text in the item's
 * tooltip.
 */
import { DATA_SAFETY_ITEMS } from '../content/landing'

export function TrustBlock() {
  return (
    <section id="trust" className="site-section safety" data-tight>
      <p>Ваші дані захищені й завжди лишаються вашими</p>
      <ul>
        {DATA_SAFETY_ITEMS.map(({ icon: Icon, title, text }) => (
          <li key={title} title={text}>
            <Icon size={16} />
            {title}
          </li>
        ))}
      </ul>
    </section>
  )
}
