import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { ShellApp } from '../shell'

const folder = path.resolve(import.meta.dirname, '..')
const app = new ShellApp(folder)
if (!(await app.lockSingleInstance())) process.exit()
app.onAllWindowsClosed(() => process.exit())
const window = await app.openWindow({
  bounds: {},
  minWidth: 800,
  minHeight: 550,
  colour: '#f3f5f8',
  bridge: path.join(folder, 'bridge/index.js')
})
await window.load(pathToFileURL(path.join(folder, 'Render/index.html')).href)
console.log('loaded', await window.getBounds())
