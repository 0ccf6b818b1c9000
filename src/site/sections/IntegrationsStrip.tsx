/*
 * Shows a short row of partner logos, ending in a button that asks the parent to open the full
 * list.
 */
import { ArrowRight } from 'lucide-react'
import { ACTIVE_INTEGRATIONS } from '../content/integrations'
import { TRUST_STRIP_ITEMS } from '../content/landing'
import { partnerLogo } from '../content/logos'
import { GradientText, PartnerLogo } from '../frame/primitives'
import './integrations.css'

/**
 * The domain of each pair finds the logo and is also the key, so it must not repeat. The number on
 * the button counts `ACTIVE_INTEGRATIONS`, not the chips shown beside it.
 */
export function IntegrationsStrip({ onOpenIntegrations }: { onOpenIntegrations: () => void }) {
  return (
    <section className="partners">
      <p className="site-eyebrow" data-tone="dim">
        Працює з
      </p>
      <div className="kx-trust">
        {TRUST_STRIP_ITEMS.map(([domain, label]) => (
          <span key={domain} className="kx-trust-chip">
            <PartnerLogo src={partnerLogo(domain, 64)} size={18} />
            {label}
          </span>
        ))}
        <button type="button" className="kx-trust-all" onClick={onOpenIntegrations}>
          <GradientText>
            Усі {ACTIVE_INTEGRATIONS.length} інтеграцій
            <ArrowRight size={14} />
          </GradientText>
        </button>
      </div>
    </section>
  )
}
