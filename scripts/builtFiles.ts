import { readFileSync, statSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { gzipSync } from 'node:zlib'
import mime from 'mime'
import type { Plugin } from 'vite'

interface BuiltFile {
  changed: number
  headers: Record<string, string>
  body: Buffer
}

/** As in the example of DEPLOY.md for a provider's own server. */
const lifetimes: [RegExp, string][] = [
  [/\/dist\/dist\//, 'max-age=31536000, immutable'], // these names change with their content
  [/\/dist\/(icons|assets|audio)\//, 'max-age=86400'],
]

/**
 * Serves the build's files from memory, compressed once. The preview by itself compresses each anew for every page, in the
 * one process that also answers every call.
 */
export function builtFiles(): Plugin {
  const files = new Map<string, BuiltFile>()

  function read(path: string): BuiltFile | undefined {
    const stats = statSync(path, { throwIfNoEntry: false })
    if (!stats?.isFile()) return
    const known = files.get(path)
    if (known?.changed === stats.mtimeMs) return known
    const type = mime.getType(path) ?? 'application/octet-stream'
    const isText = /text|javascript|json|xml|wasm/.test(type)
    const content = readFileSync(path)
    const file: BuiltFile = {
      changed: stats.mtimeMs,
      headers: {
        'content-type': type.startsWith('text/') ? `${type}; charset=utf-8` : type,
        'cache-control': lifetimes.find(([folder]) => folder.test(path.replaceAll('\\', '/')))?.[1] ?? 'no-cache',
        ...(isText && { 'content-encoding': 'gzip' }),
      },
      body: isText ? gzipSync(content) : content,
    }
    files.set(path, file)
    return file
  }

  return {
    name: 'built-files',
    configurePreviewServer(server) {
      const folder = resolve(server.config.root, server.config.build.outDir)
      server.middlewares.use((req, res, next) => {
        // A page is left to the preview, and so is any name that the build doesn't give. The settings are the demo provider's.
        const [address = ''] = req.url!.split('?')
        const isPlain =
          req.method === 'GET' && address !== '/config.js' && /^(\/[\w@-][\w@.-]*)+\.(?!html$)\w+$/.test(address)
        const file = isPlain && read(join(folder, address))
        if (!file) return next()
        res.writeHead(200, { ...file.headers, 'content-length': file.body.length })
        res.end(file.body)
      })
    },
  }
}
