// Hot reload for the client; the service restarts when its code changes. API_URL names another server instead.
import { spawn } from 'node:child_process'
import { createServer } from 'node:net'
import { bin } from './setup.mjs'

const freePort = () =>
  new Promise((resolve) => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address()
      probe.close(() => resolve(port))
    })
  })

const children = []
const start = (command, args, env = {}) => {
  const child = spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...env } })
  child.once('exit', (code) => end(code ?? 0))
  children.push(child)
}
function end(code) {
  for (const child of children) child.kill()
  process.exit(code)
}
process.on('SIGINT', () => end(0))
process.on('SIGTERM', () => end(0))

const port = process.env.PORT ?? '5173'
let api = process.env.API_URL
if (!api) {
  const servicePort = await freePort()
  api = `http://127.0.0.1:${servicePort}`
  start(bin('tsx'), ['watch', '--clear-screen=false', 'service/main.ts'], {
    PORT: String(servicePort),
    ORIGIN: `http://127.0.0.1:${port}`,
  })
}
start(bin('vite'), ['--port', port, '--strictPort'], { API_URL: api })
