/*
 * Puts the setup checklist, which follows the name as it is typed, above the prompt to choose
 * products for the shop.
 */
import type { ShopRecord } from '@/core/shop'
import { ChooseProductsPrompt } from '../start/ChooseProductsPrompt'
import { ShopSetupChecklist } from '../start/ShopSetupChecklist'
import { useDraftText } from './draft'

/** Redrawn alone while the name is typed. */
export function SetupHelp({ shop }: { shop: ShopRecord | null }) {
  const [name] = useDraftText('name')
  return (
    <>
      <ShopSetupChecklist shop={shop} name={name} />
      <ChooseProductsPrompt shop={shop} />
    </>
  )
}
