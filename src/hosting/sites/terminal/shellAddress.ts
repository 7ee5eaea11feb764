const loopback = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/

/** The token opens the account's shell: it travels in the clear only where it never leaves this machine. */
export function shellAddress(host: string, token: string, pageProtocol = location.protocol) {
  const protocol = pageProtocol === 'http:' && loopback.test(host) ? 'http:' : 'https:'
  return `${protocol}//${host}/init/${encodeURIComponent(token)}`
}
