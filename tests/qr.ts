/*
 * Reads the barcode in an image whose src is a base64 data URL, using a WebAssembly reader loaded
 * once at import.
 */
import { readFileSync } from 'node:fs'
import type { Locator } from '@playwright/test'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'

const wasmBinary = readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm').buffer as ArrayBuffer
prepareZXingModule({ overrides: { wasmBinary } })

/** What a camera would read from this picture. */
export async function readQr(picture: Locator): Promise<string> {
  const address = await picture.getAttribute('src')
  const [code] = await readBarcodes(Buffer.from(address?.split(',')[1] ?? '', 'base64'))
  // A picture in which no code is found gives an empty string.
  return code?.text ?? ''
}
