import { availableParallelism } from 'node:os'
import tailwind from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { defaultClientConditions, runnerImport, type Plugin } from 'vite'
import vuetify from 'vite-plugin-vuetify'
import { defineConfig } from 'vitest/config'
import { builtFiles } from './scripts/builtFiles.ts'
import { readCommonIcons } from './scripts/commonIcons.ts'
import { firstFiles } from './scripts/firstFiles.ts'
import { hostPage } from './scripts/hostPage.ts'

type DemoProvider = typeof import('./demo-provider')

/** One process and one port: pages, demo provider and its live events. */
const demoProvider = (): Plugin => ({
  name: 'demo-provider',
  async configureServer(server) {
    const load = () => server.ssrLoadModule('/demo-provider/index.ts') as Promise<DemoProvider>
    // `next` as the second argument: a typing error in the provider must not end the process.
    server.middlewares.use((req, res, next) => void load().then(({ handler }) => handler(req, res, next), next))
    if (!server.httpServer) return // under Vitest
    const { greeting, sockets } = await load()
    sockets(server.httpServer as never)
    server.httpServer.once('listening', () => setTimeout(() => console.log(greeting(port)), 100))
  },
  async configurePreviewServer(server) {
    const { module } = await runnerImport<DemoProvider>('/demo-provider/index.ts', {
      resolve: { alias: { '@': `${import.meta.dirname}/src` } },
    })
    server.middlewares.use(module.handler)
    module.sockets(server.httpServer as never)
  },
})

/** Changes a library's code. The build fails once an update no longer has the text. */
function patch(file: string, text: string, replacement: string): Plugin {
  let isPatched = false
  return {
    name: 'patch',
    apply: 'build',
    transform(code, id) {
      if (!id.endsWith(`/node_modules/${file}`) || !code.includes(text)) return undefined
      isPatched = true
      return code.replaceAll(text, replacement)
    },
    buildEnd(error) {
      if (!error && !isPatched) this.error(`${file} no longer has "${text}", which vite.config.ts replaces`)
    },
  }
}

const patches = [
  // It looks a name up in the whole of Vue, which would keep the parts that nobody uses in the first file.
  patch('vue-i18n/dist/vue-i18n.mjs', 'return Vue[key]', 'return undefined'),
  // Each text field holds a progress bar, and builds it although nothing loads: a fifth of what the field costs a phone.
  patch(
    'vuetify/lib/composables/loader.js',
    '|| _createVNode(VProgressLinear',
    '|| props.active && _createVNode(VProgressLinear',
  ),
  // It notes the page's place as soon as the window is hidden. Edge brings a minimized window back at once for that.
  patch(
    'vue-router/dist/vue-router.mjs',
    'document.addEventListener("visibilitychange"',
    '/Edg\\//.test(navigator.userAgent) || document.addEventListener("visibilitychange"',
  ),
  // Screen readers lose entries of a menu that its button is said to own. Fields, which alone pass an `id`, go on owning their
  // lists: else each choice would have the dialog read out anew. Safari loses those, too.
  patch(
    'vuetify/lib/components/VMenu/VMenu.js',
    "'aria-owns': id.value",
    "'aria-owns': /^Apple/.test(navigator.vendor) ? undefined : props.id",
  ),
  // A list that closes gives the focus back to its field, but not in a dialog, which it takes for a menu around that field. There
  // it now does if it has the focus itself, and so calls nobody back who has left the field by a phone's keyboard.
  patch(
    'vuetify/lib/components/VOverlay/VOverlay.js',
    "if (el.closest('.v-overlay__content')) return",
    "if (el.closest('.v-overlay__content') && !ownsFocus(getActiveElement())) return",
  ),
  // A field with `autofocus` asks for the focus a moment after it is seen. On a slow computer the customer types in the next one
  // by then, and the rest of his password would go into this one.
  patch(
    'vuetify/lib/composables/autofocus.js',
    'target?.focus()',
    "document.activeElement?.closest('.v-field') || target?.focus()",
  ),
  // Each loader and bar of tabs has itself measured as soon as it is there, which lays out a half-built page. The browser's
  // observers tell them the same before it is drawn.
  patch('@vuetify/v0/dist/composables/useResizeObserver/index.mjs', '{ immediate: true })', '{ immediate: false })'),
  patch('@vuetify/v0/dist/composables/useIntersectionObserver/index.mjs', 'immediate: true,', 'immediate: false,'),
]

const buildId = process.env.BUILD_ID ?? crypto.randomUUID()
const port = Number(process.env.PORT ?? 3000)

export default defineConfig({
  plugins: [vue(), patches, vuetify(), tailwind(), hostPage(buildId), firstFiles(), demoProvider(), builtFiles()],
  resolve: {
    alias: { '@': `${import.meta.dirname}/src` },
    conditions: ['es2015', ...defaultClientConditions], // else rxjs comes as it was written for browsers of 2010
  },
  // Panels started side by side must not rewrite each other's prepared packages, nor stand in the way of an installation.
  cacheDir: `.vite/${port}`,
  server: { port, strictPort: true },
  preview: { port, strictPort: true },
  define: {
    __VUE_OPTIONS_API__: 'true',
    __VUE_I18N_FULL_INSTALL__: 'true',
    __VUE_I18N_LEGACY_API__: 'false',
    __INTLIFY_PROD_DEVTOOLS__: 'false',
    __INTLIFY_DROP_MESSAGE_COMPILER__: 'true',
    __BUILD_ID__: JSON.stringify(buildId),
    __COMMON_ICONS__: JSON.stringify(readCommonIcons()),
  },
  optimizeDeps: {
    // The development server's libraries don't go through the plugins above.
    rolldownOptions: { plugins: patches.map(({ name, transform }) => ({ name, transform })) },
    // Auto-imported components are invisible to Vite's scanner: without this each new one reloads the page.
    include: [
      'vuetify/components/*',
      'vuetify/directives',
      'vuetify/iconsets/mdi-svg',
      'vuetify/lib/composables/validation.js',
      'socket.io-client',
    ],
  },
  build: { assetsDir: 'dist', manifest: true, license: true, target: 'es2022' },
  test: {
    environment: 'happy-dom',
    pool: 'vmThreads', // a quarter of the processor time of a process for each file
    vmMemoryLimit: '500MB',
    testTimeout: 30_000, // for a busy machine
    maxWorkers: Math.max(2, availableParallelism() - 1), // a lone worker would run all files as one, with shared modules
    setupFiles: 'scripts/unitSetup.ts',
    include: ['src/**/*.test.ts', 'demo-provider/**/*.test.ts'],
    server: { deps: { inline: ['vuetify'] } },
  },
})
