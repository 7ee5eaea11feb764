// The browser of the tests: the system's own, or the one that CHROMIUM names.
import { findProgram } from './programs.mjs'

export const launchOptions = {
  // The headless shell comes first: it needs half the processor time of the whole browser.
  executablePath: process.env.CHROMIUM ?? findProgram('chromium-headless-shell', 'chromium', 'google-chrome', 'chrome'),
  args: [
    '--disable-gpu',
    '--in-process-gpu', // a process less to talk to
    '--disable-quic',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE *.localhost',
    '--js-flags=--no-maglev --no-turbofan', // no page lives long enough to earn back its optimised code
  ],
}
