// Prints how fast the client is, beside the least that the same stack can do and beside our budgets. Judges nobody.
import { spawn } from 'node:child_process'
import { createReadStream, existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { bin, build, findChromium, run } from './setup.mjs'

const work = mkdtempSync(path.join(tmpdir(), 'kordyx-bench-'))
const chromium = findChromium()
const runs = process.env.RUNS ?? '5'

/** The bare page, with as many made-up orders as it asks for. */
async function serveFloor() {
  const root = path.join(work, 'floor')
  run(bin('vite'), ['build', 'bench/floor', '--outDir', root, '--emptyOutDir', '--logLevel', 'warn'])
  run('node', ['scripts/compress.mjs', root])
  const types = { '.js': 'text/javascript', '.css': 'text/css', '.html': 'text/html; charset=utf-8' }
  const order = (i) => ({
    id: 10_000 + i,
    date: '2026-11-05 10:41',
    buyer: `Олена Ковальчук ${i}`,
    phone: `+38067${1_000_000 + i}`,
    item: 'Термокружка сталева 450 мл',
    qty: (i % 3) + 1,
    price: 450 + i,
    total: 900 + i,
    delivery: 'Нова Пошта, Київ, відділення 12',
    status: 'Новий',
  })
  const server = createServer((request, reply) => {
    const url = new URL(request.url, 'http://floor')
    if (url.pathname.startsWith('/api/')) {
      const orders = Array.from({ length: Number(url.searchParams.get('n') ?? 1) }, (_, i) => order(i))
      reply.setHeader('content-type', 'application/json').end(JSON.stringify(orders))
      return
    }
    const file = path.join(root, url.pathname)
    if (!file.startsWith(root) || !existsSync(`${file}.gz`)) return reply.writeHead(404).end()
    reply.writeHead(200, {
      'content-type': types[path.extname(file)] ?? 'application/octet-stream',
      'content-encoding': 'gzip',
      'cache-control': url.pathname.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    })
    createReadStream(`${file}.gz`).pipe(reply)
  })
  await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve))
  return { address: `http://127.0.0.1:${server.address().port}`, close: () => server.close() }
}


const floor = await serveFloor(); console.log(floor.address); 