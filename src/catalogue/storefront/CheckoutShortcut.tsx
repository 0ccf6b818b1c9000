import { ShoppingCart } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { formatUah } from '@/core/format'
import { Button } from '@/ui_kit/Button'

/** Leads to the form that it stands in, while that is out of sight: on a phone it lies many screens below the goods. */
export function CheckoutShortcut({ total }: { total: number }) {
  const button = useRef<HTMLButtonElement>(null)
  const [isFormInSight, setFormInSight] = useState(true)

  useEffect(() => {
    const form = button.current?.form
    if (!form) return
    const watcher = new IntersectionObserver((sightings) => setFormInSight(Boolean(sightings.at(-1)?.isIntersecting)))
    watcher.observe(form)
    return () => watcher.disconnect()
  }, [])

  return (
    <div className="sf-shortcut" hidden={isFormInSight}>
      <Button
        ref={button}
        icon={ShoppingCart}
        size="lg"
        kind="primary"
        onClick={({ currentTarget }) => currentTarget.form?.querySelector('input')?.focus()}
      >
        До оформлення · {formatUah(total, { digits: 'exact' })}
      </Button>
    </div>
  )
}
