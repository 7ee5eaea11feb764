// The browser of the tests: the system's own, or the one that CHROMIUM names.
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

// The headless shell comes first: it needs half the processor time of the whole browser.
const folders = (process.env.PATH ?? '').split(delimiter)
const candidates = ['chromium-headless-shell', 'chromium', 'google-chrome', 'chrome'].flatMap((name) =>
  folders.map((folder) => join(folder, name)),
)

function isExecutable(file) {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

export const launchOptions = {
  executablePath: process.env.CHROMIUM ?? candidates.find(isExecutable),
  args: [
    '--disable-gpu',
    '--disable-quic',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
  ],
}
