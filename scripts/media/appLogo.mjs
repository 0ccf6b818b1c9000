// node scripts/media/appLogo.mjs: the mark without its tile, for the phone's sign-in screen.
import { createCanvas, Path2D } from '@napi-rs/canvas'
import { save } from './drawing.mjs'

const SIDE = 396
const canvas = createCanvas(SIDE, SIDE)
const pen = canvas.getContext('2d')
pen.scale(SIDE / 24, SIDE / 24)
pen.translate(-5.7, -4)
const violet = pen.createLinearGradient(9, 7, 26, 25)
violet.addColorStop(0, '#e4e2ff')
violet.addColorStop(1, '#7c6df2')
pen.fillStyle = violet
pen.fill(new Path2D('M9.2 7.2h4.2v17.6H9.2zM16 16l6.2-8.4h4L20 16l6.2 8.4h-4z'))
save('public/app-logo-cutout.png', await canvas.encode('png'))
