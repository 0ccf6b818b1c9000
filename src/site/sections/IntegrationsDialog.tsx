/*
 * Lists the integrations by group in a dialog over the page. The groups are arranged once at
 * module load, and each entry is drawn by `IntegrationRow`. The dialog doesn't track whether it is
 * open: the parent mounts it and learns through `onClose` that it should go.
 */
import { ArrowRight, X } from 'lucide-react'
import type { Theme } from '@/core/shell'
import { INTEGRATION_GROUPS, type IntegrationEntry } from '../content/integrationGroups'
import { ACTIVE_INTEGRATIONS, integrationHref } from '../content/integrations'
import { intIcon } from '../content/logos'
import { OnwardLink, PartnerLogo } from '../frame/primitives'
import { SitePortal, useDialogLayer } from '../frame/SitePortal'

/**
 * Empty groups are dropped, and entries marked `soon` move to the end of their group. Order is
 * otherwise kept: A, B (soon), C becomes A, C, B.
 */
const GROUPS = INTEGRATION_GROUPS.filter(({ items }) => items.length).map(({ group, items }) => ({
  group,
  items: [...items.filter(({ soon }) => !soon), ...items.filter(({ soon }) => soon)],
}))

/**
 * An entry without an address is a plain `div` with no arrow, so it doesn't look like a link. For
 * one marked `soon`, the word `скоро` takes the place of its note.
 */
function IntegrationRow({ it }: { it: IntegrationEntry }) {
  const href = integrationHref(it)
  const Row = href ? 'a' : 'div'
  return (
    <Row href={href} className={href ? 'integrations-row kx-int-card' : 'integrations-row'} data-soon={it.soon}>
      <PartnerLogo src={intIcon(it)} size={26} />
      <b>{it.n}</b>
      <span className="site-dim">{it.soon ? 'скоро' : it.note}</span>
      {href && <ArrowRight size={14} />}
    </Row>
  )
}

export function IntegrationsDialog({ theme, onClose }: { theme: Theme; onClose: () => void }) {
  // The same `onClose` goes to the layer hook, the backdrop and the close button. A click inside
  // the panel bubbles up to the backdrop too, so the target is compared with the backdrop itself;
  // otherwise any click within would close the dialog.
  const layer = useDialogLayer(onClose)
  return (
    <SitePortal theme={theme}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the layer closes by Escape */}
      <div
        ref={layer}
        className="integrations-backdrop"
        role="dialog"
        aria-modal
        aria-label="Інтеграції"
        tabIndex={-1}
        onClick={(event) => event.target === event.currentTarget && onClose()}
      >
        <div className="integrations-panel">
          <header className="site-row">
            <div>
              <h2>Інтеграції</h2>
              <p className="site-dim">{ACTIVE_INTEGRATIONS.length} працюють — підключаються в налаштуваннях ФОПа</p>
            </div>
            <button type="button" className="site-close" aria-label="Закрити" onClick={onClose}>
              <X size={16} />
            </button>
          </header>
          <div className="integrations-body">
            {GROUPS.map(({ group, items }) => (
              <section key={group}>
                <h3 className="site-eyebrow" data-tone="dim">
                  {group}
                </h3>
                {items.map((it) => (
                  <IntegrationRow key={it.n} it={it} />
                ))}
              </section>
            ))}
            {GROUPS.length === 0 && <p className="site-text">Нічого не знайшли</p>}
            <OnwardLink href="/integrations">Інструкції підключення</OnwardLink>
          </div>
        </div>
      </div>
    </SitePortal>
  )
}
