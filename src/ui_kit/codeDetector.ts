import type { BarcodeDetector } from 'barcode-detector/ponyfill'

type DetectorClass = typeof BarcodeDetector
declare global {
  interface Window {
    BarcodeDetector?: DetectorClass
  }
}

const FORMATS = ['ean_13', 'ean_8', 'upc_a', 'upc_e', 'code_128', 'code_39', 'itf', 'qr_code'] as const

/** The browser's own detector, else one of ours: large, so it is fetched only where there is none. */
export async function loadCodeDetector(): Promise<() => BarcodeDetector> {
  const Detector = (await ownDetector()) ?? (await substitute())
  return () => new Detector({ formats: [...FORMATS] })
}

async function ownDetector(): Promise<DetectorClass | undefined> {
  const own = window.BarcodeDetector
  // Some systems have the class, and nothing behind it.
  const known = await own?.getSupportedFormats().catch(() => undefined)
  return known?.includes('ean_13') ? own : undefined
}
async function substitute(): Promise<DetectorClass> {
  const [{ BarcodeDetector, prepareZXingModule }, { default: wasm }] = await Promise.all([
    import('barcode-detector/ponyfill'),
    // It comes with the package above, in the version that this one wants.
    import('zxing-wasm/reader/zxing_reader.wasm?url'),
  ])
  prepareZXingModule({ overrides: { locateFile: () => wasm } })
  return BarcodeDetector
}
