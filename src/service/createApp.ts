import express, { type ErrorRequestHandler, type RequestHandler, type Router } from 'express'
import { NO_SPACE } from '@share/online/serviceReplies.ts'
import { expectWithin } from './deadlines.ts'
import { isForSpace } from './isForSpace.ts'

/** The program's window has no origin to name, and nothing here goes by cookies. */
const allowEveryOrigin: RequestHandler = (request, response, next) => {
  response.set({ 'Access-Control-Allow-Origin': '*', 'Access-Control-Allow-Headers': 'Authorization, *' })
  if (request.method === 'OPTIONS') response.status(204).end()
  else next()
}

/** At a "#", which no browser sends, express reads another path than a proxy, and would answer what that is to refuse. */
const refuseFragments: RequestHandler = (request, response, next) => {
  if (request.url.includes('#')) response.sendStatus(400)
  else next()
}

const expectSoon: RequestHandler = (request, _response, next) => {
  expectWithin(request, 60_000)
  next()
}

/** What is wrong with a request is not logged: the message may quote its password. */
const answerFailure: ErrorRequestHandler = (error: Error & { status?: number }, request, response, next) => {
  if (response.headersSent) return next(error)
  const { status = isForSpace(error) ? NO_SPACE : 500 } = error
  if (status >= 500) console.error(`${request.method} ${request.path}: ${error.message}`)
  response.sendStatus(status)
}

/** Nobody but a proxy on this machine is believed when he tells for whom he asks. */
export const createApp = (routers: Router[], isProxied = false) =>
  express()
    .disable('x-powered-by')
    .set('trust proxy', isProxied && 'loopback')
    .use(expectSoon, refuseFragments, allowEveryOrigin, ...routers)
    .use((_request, response) => void response.sendStatus(404))
    .use(answerFailure)
