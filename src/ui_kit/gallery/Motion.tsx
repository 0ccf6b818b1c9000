/*
 * Shows what moves or stands in while something loads, such as spinners, placeholder bars and the
 * sync bar, together with the icon sets and the scribbled title. It has no state and no handlers.
 */
import { BootSpinner } from '../BootSpinner'
import { MINI_ICONS } from '../MiniIcons'
import { NavIcon, type NavIconName } from '../NavIcon'
import { ScribbleTitle } from '../ScribbleTitle'
import { GradientSpinner, MorphSpinner } from '../spinners'
import { Section, Show } from './Show'

/**
 * Listed by hand, and typed so that a name unknown to NavIcon doesn't compile. Names also serve as
 * keys, so none may repeat.
 */
const NAV: NavIconName[] = ['home', 'orders', 'cube', 'box', 'menu', 'sparkles']

export default function Motion() {
  // `MINI_ICONS` is walked whole, so an icon added there shows up here by itself.
  return (
    <Section title="Очікування та знаки">
      <Show name="spinners">
        <GradientSpinner size="sm" />
        <GradientSpinner size="lg" color="rgb(var(--lg-accent))" />
        <GradientSpinner size={40} speed="slow" />
        <MorphSpinner size="sm" color="rgb(var(--lg-accent))" />
        <BootSpinner label="Завантажуємо ваш кабінет…" />
      </Show>
      <Show name="ov-skel, kx-sync-bar" wide>
        <div style={{ display: 'grid', gap: 8 }}>
          <div className="ov-skel" style={{ height: 14, width: '60%' }} />
          <div className="ov-skel" style={{ height: 14 }} />
        </div>
        <div className="kx-sync-bar" />
      </Show>
      <Show name="icons">
        {Object.entries(MINI_ICONS).map(([name, Icon]) => (
          <Icon key={name} s={18} />
        ))}
        {NAV.map((name) => (
          <NavIcon key={name} name={name} />
        ))}
      </Show>
      <ScribbleTitle subtitle="Напишіть, чого бракує" color="rgb(var(--lg-accent))" />
    </Section>
  )
}
