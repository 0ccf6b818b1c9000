import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import { chromium } from '@playwright/test'
import { findChromium } from '../setup.mjs'

export const launchBrowser = () =>
  chromium.launch({ executablePath: findChromium() || undefined, args: ['--font-render-hinting=none'] })

export function save(file, content) {
  mkdirSync(path.dirname(file), { recursive: true })
  writeFileSync(file, content)
}

/** Writes a screenshot in the format that the file's name asks for, scaled to `width` when one is given. */
export async function savePicture(file, png, width) {
  const picture = await loadImage(png)
  const scale = width ? width / picture.width : 1
  const canvas = createCanvas(Math.round(picture.width * scale), Math.round(picture.height * scale))
  const pen = canvas.getContext('2d')
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const format = path.extname(file).slice(1).replace('jpg', 'jpeg')
  save(file, await canvas.encode(format, 82))
}

export async function saveDrawing(page, file, svg, size) {
  await page.setViewportSize({ width: size, height: size })
  await page.setContent(`<body style="margin:0;line-height:0">${svg}`)
  await savePicture(file, await page.screenshot())
}
