/** The first load in few files and few round trips: what is needed together travels together, and is asked for at once. */
import { existsSync, readdirSync } from 'node:fs'
import { normalizePath, type Plugin, type Rolldown } from 'vite'

const source = normalizePath(`${import.meta.dirname}/../src/`)

function inSource(...files: string[]) {
  const lost = files.find((file) => !existsSync(source + file))
  if (lost) throw new Error(`scripts/firstFiles.ts names src/${lost}, which is gone`)
  return files.map((file) => source + file)
}

const widget = (name: string) =>
  inSource(`../node_modules/vuetify/lib/components/${name}/${name}.js`).map((file) => normalizePath(file))

/** What each of the first stages imports lazily. */
const stages = {
  start: inSource('main.ts'),
  signIn: inSource('session/signIn/SignInPage.vue', 'shell/layouts/LoginLayout.vue'),
  panel: inSource(
    'shell/layouts/DefaultLayout.vue',
    'shell/routing/pages.ts',
    'shell/routing/account.ts',
    'uikit/look/widgetSet.ts',
    'kit/plugin.ts',
  ),
}

const englishOf = (...floors: string[]) =>
  floors.flatMap((floor) =>
    readdirSync(source + floor, { recursive: true, encoding: 'utf8' })
      .filter((file) => file.endsWith('en.json'))
      .map((file) => normalizePath(`${source}${floor}/${file}`)),
  )

/** The given ones, and all that they lead to. */
function reach(roots: string[], next: (name: string) => readonly string[] | undefined) {
  const found = new Set(roots)
  for (const name of found) next(name)?.forEach((other) => found.add(other))
  return found
}

/**
 * What many screens need, and leads to nothing heavy. As files of their own, such modules cost a phone more than their content
 * does. A screen that needs one gets them all.
 */
function findOften(graph: Rolldown.ChunkingContext) {
  const imports = (id: string) => graph.getModuleInfo(id)?.importedIds
  const lazyImports = (id: string) => graph.getModuleInfo(id)?.dynamicallyImportedIds ?? []
  const all = reach(stages.start, (id) => [...(imports(id) ?? []), ...lazyImports(id)])
  const uses = new Map<string, number>()
  for (const screen of new Set([...all].flatMap(lazyImports)))
    for (const id of reach([screen], imports)) uses.set(id, (uses.get(id) ?? 0) + 1)
  const isHeavy = (id: string) =>
    /vuetify.*\.(css|sass)/.test(id) || (graph.getModuleInfo(id)?.code?.length ?? 0) > 15_000
  return new Set([...uses.keys()].filter((id) => uses.get(id)! >= 35 && ![...reach([id], imports)].some(isHeavy)))
}

/**
 * What stands together on many pages, each with all that it leads to in its folder: a page of the cloud asked for a hundred
 * files at once, which held up a phone.
 */
const sets = {
  cloud: { roots: inSource('cloud/console/layout/CloudIndexPage.vue'), folder: /\/src\/cloud\/|drag-and-drop/ },
  orders: { roots: inSource('billing/useOrder.ts'), folder: /\/src\/(billing|uikit)\// },
  lists: { roots: widget('VList'), folder: /vuetify/ },
  boxes: { roots: [...widget('VCheckbox'), ...widget('VSheet')], folder: /vuetify/ },
  fields: { roots: widget('VSelect'), folder: /vuetify/ },
}

/** The first signed-in page keeps its files to itself. */
function findSets(graph: Rolldown.ChunkingContext) {
  const imports = (id: string) => graph.getModuleInfo(id)?.importedIds
  const setOf = new Map<string, string>()
  const onMainPage = reach(inSource('shell/main/MainPage.vue'), imports)
  for (const [name, { roots, folder }] of Object.entries(sets))
    for (const id of reach(roots, imports))
      if (folder.test(id) && !onMainPage.has(id) && !setOf.has(id)) setOf.set(id, name)
  return setOf
}

function groups(): Rolldown.CodeSplittingGroup[] {
  let reached: Set<string>[] | undefined
  let often: Set<string> | undefined
  let setOf: Map<string, string> | undefined
  function groupOf(id: string, graph: Rolldown.ChunkingContext) {
    reached ??= [stages.start, stages.signIn, stages.panel].map((roots) =>
      reach(roots, (module) => graph.getModuleInfo(module)?.importedIds),
    )
    const [isStart, isSignIn, isPanel] = reached.map((modules) => modules.has(id))
    const isWidget = id.includes('/node_modules/vuetify/')
    if (!isSignIn && !isPanel) return null
    if (isStart || (id.includes('/node_modules/') && !isWidget)) return 'parts'
    if (isSignIn) return !isPanel && /\/(signIn|layouts)\//.test(id) ? 'sign-in' : 'common'
    return isWidget ? 'widgets' : 'panel'
  }
  const named = (isMeant: (group: string) => boolean) => (id: string, graph: Rolldown.ChunkingContext) => {
    const group = groupOf(id, graph)
    return group && isMeant(group) ? group : null
  }
  const includeDependenciesRecursively = false
  return [
    { name: 'start', tags: ['$initial'] },
    { name: named((group) => group !== 'parts'), debugName: 'stages', includeDependenciesRecursively },
    // A library's index leads to what the sections use of it as well, so its parts are split by who needs them. Left to
    // the bundler, one could land in a screen's file, which imports the group that imports it.
    {
      name: named((group) => group === 'parts'),
      debugName: 'parts',
      entriesAware: true,
      includeDependenciesRecursively,
    },
    {
      name: (id, graph) => ((often ??= findOften(graph)).has(id) ? 'often' : null),
      debugName: 'often',
      includeDependenciesRecursively,
    },
    {
      name: (id, graph) => (setOf ??= findSets(graph)).get(id) ?? null,
      debugName: 'sets',
      includeDependenciesRecursively,
    },
  ]
}

function filesOf(roots: string[], bundle: Rolldown.OutputBundle) {
  const chunkOf = (file: string) => bundle[file] as Rolldown.OutputChunk
  const holdsRoot = (file: string) =>
    roots.some((root) => chunkOf(file).facadeModuleId === root || chunkOf(file).moduleIds?.includes(root))
  const scripts = reach(Object.keys(bundle).filter(holdsRoot), (file) => chunkOf(file).imports)
  return [...scripts].flatMap((file) => [file, ...chunkOf(file).viteMetadata!.importedCss])
}

/** The cookies tell which stage follows the start, and in which language, before any of the panel has run. */
function preloadScript(bundle: Rolldown.OutputBundle) {
  const start = filesOf(stages.start, bundle)
  const list = (roots: string[]) => JSON.stringify(filesOf(roots, bundle).filter((file) => !start.includes(file)))
  return `<script>{
      const isSignedIn = /(^|; )--zorun--auth-token=[^;]/.test(document.cookie) && location.pathname !== '/login'
      const isEnglish = /(^|; )zorun_language=en/.test(document.cookie)
      for (const file of [
        ...(isSignedIn ? ${list(stages.panel)} : ${list(stages.signIn)}),
        ...(isEnglish ? ${list(englishOf('core', 'uikit', 'session'))} : []),
        ...(isEnglish && isSignedIn ? ${list(englishOf('kit', 'shell'))} : []),
      ])
        document.head.append(
          Object.assign(
            document.createElement('link'),
            file.endsWith('.js') ? { rel: 'modulepreload' } : { rel: 'preload', as: 'style' },
            { crossOrigin: '', href: '/' + file },
          ),
        )
    }</script>`
}

/** An own module counts only for what it exports: whoever takes one thing from a section's door doesn't get the rest. */
const isOwnModule = (id: string) => id.startsWith(source) && /\.(ts|vue)$/.test(id) && !stages.start.includes(id)

export const firstFiles = (): Plugin => ({
  name: 'first-files',
  apply: 'build',
  config: () => ({
    build: {
      rolldownOptions: {
        treeshake: { moduleSideEffects: (id) => (isOwnModule(id) ? false : undefined) },
        output: {
          codeSplitting: { groups: groups() },
          // By default a file of "parts" would be named after everything that needs it.
          chunkFileNames: ({ name }) => `dist/${name.startsWith('parts~') ? 'parts' : '[name]'}-[hash].js`,
        },
      },
    },
  }),
  // Before the style sheet, for which a script behind it would wait.
  transformIndexHtml: (html, { bundle }) => html.replace('<title>', () => `${preloadScript(bundle!)}\n    <title>`),
})
