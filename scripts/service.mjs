import { spawn } from 'node:child_process'

/** Starts the local service on a free port, with its data in `folder`. */
export async function startService(folder, settings = {}) {
  const service = spawn(process.execPath, ['--import', 'tsx', 'service/main.ts'], {
    env: { ...process.env, PORT: '0', HOST: '', DEMO_PASSWORD: '', DATA_DIR: folder, ...settings },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const address = await new Promise((resolve, reject) => {
    service.stdout.on('data', (text) => {
      const found = /http:\/\/\S+/.exec(String(text))
      if (found) resolve(found[0])
    })
    service.once('exit', (code) => reject(new Error(`The service ended with ${code}`)))
  })
  return { address, service }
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
