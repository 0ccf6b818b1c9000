import { declareDisplayFonts } from '@/ui_kit/displayFonts'
import { applyAdsAccent, loadAdsAccent } from './accent'
import './adsLook.css'

/** Whatever shows the black ad tools calls this as it opens: their fonts, and the seller's accent. */
export function openAdsLook() {
  applyAdsAccent(loadAdsAccent())
  declareDisplayFonts()
}
