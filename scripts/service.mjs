import { spawn } from 'node:child_process'

/** Starts the local service on a free port, with its data in `folder`. */
export async function startService(folder, settings = {}) {
  const service = spawn(process.execPath, ['--import', 'tsx', 'service/main.ts'], {
    env: {
      ...process.env,
      PORT: '0',
      HOST: '',
      ORIGIN: '',
      DEMO_PASSWORD: '',
      ENTRY_KEY: 'off',
      DATA_DIR: folder,
      ...settings,
    },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const printed = await new Promise((resolve, reject) => {
    service.stdout.on('data', (text) => {
      if (/http:/.test(text)) resolve(String(text))
    })
    service.once('exit', (code) => reject(new Error(`The service ended with ${code}`)))
  })
  const [address] = /http:\/\/[^/\s,]+/.exec(printed)
  return { address, printed, service }
}

/** Signs a demo account in: its token and user, as the client keeps them. */
export async function signIn(address, email) {
  const answer = await fetch(`${address}/api/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ email, password: 'kordyx-demo' }),
  })
  if (!answer.ok) throw new Error(`${email}: ${answer.status} ${await answer.text()}`)
  return answer.json()
}
