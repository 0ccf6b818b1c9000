// An augmentation needs a module around it.
export {}

interface Device {
  token: string
}

declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/push/status': { answer: { configured: boolean; devices: number } }
    'POST /api/push/devices': { body: Device & { platform: string } }
    'DELETE /api/push/devices': { body: Device }
    'POST /api/push/test': { body: object; answer: { ok: boolean; message?: string } }
    /** A key that only reads figures, for the home screen's widget. */
    'POST /api/widget/token': { body: object; answer: { token: string } }
    'POST /api/widget/token/revoke': { body: { token: string } }
  }
}
