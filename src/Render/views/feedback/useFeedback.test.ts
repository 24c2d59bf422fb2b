// @vitest-environment happy-dom
import { ErrorReturnData } from '@share/misc/returnData.ts'
import { beforeEach, expect, test, vi } from 'vitest'
import { answers, sent, succeed } from '@render/testing/host.ts'
import { showMessage } from '@render/components/messages/showMessage.ts'
import { store } from '@render/store/index.ts'
import { useFeedback } from './useFeedback.ts'

vi.mock('@render/components/messages/showMessage.ts')

const post = vi.fn<(address: string, options: RequestInit) => Promise<Response>>()
vi.stubGlobal('fetch', post)
const lastMessage = () => vi.mocked(showMessage).mock.lastCall?.[0].message
const sentOn = (name: string) => sent.filter(([channel]) => channel === name).map(([, ...args]) => args)

function filledIn(changes = {}, focus = vi.fn()) {
  const feedback = useFeedback(focus)
  Object.assign(feedback.form, { text: 'Hello', email: 'a@b', imageArr: ['a.png'] }, changes)
  return feedback
}

beforeEach(() => {
  sent.length = 0
  store.Home.$reset()
  post.mockReset().mockImplementation(async () => Response.json({ status: '1' }))
  answers.set('GET_ONLINE_ADDRESSES', succeed({ OnlineHost: 'https://service.example/' }))
  answers.set('EXPORT_LOG_ZIP', succeed({ zipPath: 'logs.zip' }))
  answers.set('EXPORT_LOG_ZIP_WITH_ATTACHMENT', succeed({ zipPath: '/no such folder/error.zip' }))
})

test.each([
  [{ text: ' \n' }, 'text', 'Please enter your requests or comments'],
  [{ email: '' }, 'email', 'Please enter your email address'],
  [{ email: 'ann@' }, 'email', 'Incorrect E-mail format. Please have a check.']
])('%j is not sent', async (changes, field, message) => {
  const focus = vi.fn()
  await filledIn(changes, focus).toUploadZip()
  expect([lastMessage(), focus.mock.lastCall, post.mock.calls]).toEqual([message, [field], []])
})

test.each([
  [{ zipChecked: false }, [[['a.png'], '']]],
  [{ imgChecked: false }, [[[], 'logs.zip']]],
  [{ zipChecked: false, imgChecked: false }, []]
])('with %j the archive is built of %j', async (changes, builds) => {
  await filledIn(changes).toUploadZip()
  expect(sentOn('EXPORT_LOG_ZIP_WITH_ATTACHMENT')).toEqual(builds)
  expect((post.mock.lastCall![1].body as FormData).has('files')).toBe(builds.length > 0)
})

test.each([
  ['did not accept', () => post.mockResolvedValue(Response.json({ status: 1 }))],
  ['status code 500', () => post.mockResolvedValue(Response.json({ status: '1' }, { status: 500 }))],
  ['Failed to copy log files.', () => answers.set('EXPORT_LOG_ZIP', () => new ErrorReturnData('full'))]
])('a failure is told, and its box stays: %s', async (message, arrange) => {
  arrange()
  await filledIn().toUploadZip()
  expect(lastMessage()).toContain(message)
  expect([store.Home.isShowSendBox, sentOn('SET_STORE')]).toEqual([true, []])
})

test('Cancel stops a send that builds its archive, and then one that posts', async () => {
  const { toUploadZip, cancelSend } = filledIn()
  const building = toUploadZip()
  cancelSend()
  await building
  expect(post).not.toHaveBeenCalled()

  post.mockImplementation(async (_address, { signal }) => {
    cancelSend()
    signal!.throwIfAborted()
    return Response.json({ status: '1' })
  })
  await toUploadZip()
  expect(post).toHaveBeenCalledOnce()
  expect([lastMessage(), store.Home.isShowSendBox]).toEqual(['Feedback Canceled', false])
})

test('of too many pictures the first eleven and the last stay', async () => {
  const { form, addPictures } = filledIn({ imageArr: [...'abcdefghijk'] })
  answers.set('SHOW_OPEN_WINDOW', succeed([...'xyz']))
  await addPictures()
  expect([form.imageArr.join(''), lastMessage()]).toEqual(['abcdefghijkz', 'Only allow to add 12 images.'])
})
