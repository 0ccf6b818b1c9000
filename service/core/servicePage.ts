import { escapeHtml } from '@/core/format'
import { page } from './answers'

/** A page of the service itself, beside the client. */
export const servicePage = (title: string, body: string, more = '') =>
  page(`<!doctype html><html lang="uk"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${escapeHtml(title)}</title>${more}<style>
:root{color-scheme:light dark;--line:light-dark(#e3e0d8,#2d2d36);--quiet:light-dark(#6d6a62,#a2a098)}
body{max-width:560px;margin:0 auto;padding:40px 20px 64px;background:light-dark(#f7f7f5,#131318);color:light-dark(#15140f,#f2f0ea);font:15px/1.5 system-ui,sans-serif}
h1{margin:0 0 4px;font-size:26px;letter-spacing:-.02em}h2{margin:32px 0 0;font-size:15px}
.quiet,.to,time{color:var(--quiet);font-size:13px}p{margin:6px 0;white-space:pre-line;overflow-wrap:anywhere}
article,form button,form.own{display:block;box-sizing:border-box;width:100%;margin:12px 0 0;padding:14px 18px;border:1px solid var(--line);border-radius:14px;background:light-dark(#fff,#1b1b22);color:inherit;font:inherit;text-align:left}
article header{display:flex;justify-content:space-between;gap:12px}
form button{cursor:pointer}form button:hover{border-color:#6d6ff5}form button small{display:block;color:var(--quiet)}
form.own{display:flex;gap:10px}form.own input{flex:1;min-width:0;padding:0 12px;border:1px solid var(--line);border-radius:10px;background:none;color:inherit;font:inherit}
form.own button,.go{display:inline-block;width:auto;margin:0;padding:9px 16px;border:0;border-radius:10px;background:#5b5bd6;color:#fff;font-weight:600;text-decoration:none}
article .go{margin-top:8px}code{font-size:22px;letter-spacing:.08em}</style>
<h1>${escapeHtml(title)}</h1>${body}`)
