import { realpathSync } from 'node:fs'
import path from 'node:path'
import { createServer } from 'vite'
import type { BuildContext } from './context.ts'
import { pagesConfig } from './steps/render.ts'

/**
 * Serves the windows' pages from their sources. Only this machine reaches them, unless FOLIONIX_PAGE_HOST names another
 * address to listen on. Requests below /api/ go to the web service at FOLIONIX_API_SERVICE, if there is one.
 */
export async function startPageServer(context: BuildContext) {
  const { FOLIONIX_PAGE_HOST: host, FOLIONIX_API_SERVICE: service } = process.env
  const server = await createServer({
    ...pagesConfig(context),
    logLevel: 'info',
    clearScreen: false,
    cacheDir: path.join(context.root, 'dist/pages'),
    server: {
      host,
      proxy: service
        ? {
            '/api/': {
              target: service,
              changeOrigin: true,
              rewrite: (address) => address.slice('/api'.length)
            }
          }
        : undefined,
      // The packages may be a link to another folder.
      fs: { allow: [context.root, realpathSync(path.join(context.root, 'node_modules'))] }
    }
  })
  // Vite would end the process before the program has closed its windows.
  process.removeAllListeners('SIGTERM')
  await server.listen()
  const { local, network } = server.resolvedUrls!
  return { address: [...local, ...network][0], stop: () => server.close() }
}
