import { Router } from 'express'
import { ACCOUNT_PAGES, PUBLIC_PAGES, TOKEN_KEY } from '@share/online/endpoints.ts'
import { bookAddress } from '../books/bookFiles.ts'
import type { Account } from '../data/Accounts.ts'
import type { Book } from '../data/Books.ts'
import type { Service } from '../Service.ts'
import { textIn } from './fields.ts'
import { html, sendPage, type Markup } from './markup.ts'

const NO_PAYMENTS = html`<p>
  This service takes no payments. There is nothing to buy: hosting is free for every account.
</p>`
const NO_BOOKS = html`<p>No books yet. Open one in Folionix and choose "Upload Online".</p>`

const day = (seconds: number) => new Date(seconds * 1000).toISOString().slice(0, 10)

/** The pages about one account. They keep no cookie: the books, on the same host, could read it. */
export function accountPages(service: Service) {
  const router = Router()

  function addPage(path: string, title: string, content: (account: Account) => Markup) {
    router.get(`/${path}`, ({ query }, response) => {
      const account = service.accounts.withToken(textIn(query, TOKEN_KEY))
      if (account) sendPage(response, title, content(account))
      else response.redirect(`/${PUBLIC_PAGES.manageBooks}`)
    })
  }

  function bookRow({ id, title, pages, changed, prefix }: Book) {
    const address = bookAddress(service, id)
    if (!prefix)
      return html`<li>
        <div>${title} <small>Not uploaded to its end</small></div>
      </li>`
    return html`<li>
      <img src="${address}files/shot.png" alt="" />
      <div><a href="${address}">${title}</a> <small>${pages} pages, ${day(changed)}</small></div>
    </li>`
  }

  const bookList = (books: Book[]) =>
    books.length
      ? html`<ul>
          ${books.map(bookRow)}
        </ul>`
      : NO_BOOKS
  const bookcase = (account: Account) => bookList(service.books.list(account).filter((book) => book.prefix))

  addPage(ACCOUNT_PAGES.books, 'Your Books', (account) => bookList(service.books.list(account)))
  addPage(ACCOUNT_PAGES.bookcases, 'Your Bookcase', bookcase)
  addPage(ACCOUNT_PAGES.bookcaseFiles, 'Your Bookcase', bookcase)
  addPage(
    ACCOUNT_PAGES.buyPoints,
    'Points',
    ({ spot }) =>
      html`<p>You have ${spot} points.</p>
        ${NO_PAYMENTS}`
  )
  addPage(ACCOUNT_PAGES.buyVip, 'Subscription', () => NO_PAYMENTS)
  addPage(
    ACCOUNT_PAGES.account,
    'Your Account',
    ({ name, registered }) =>
      html`<dl>
          <dt>Email</dt>
          <dd>${name}</dd>
          <dt>Member since</dt>
          <dd>${day(registered)}</dd>
        </dl>
        <a href="/${PUBLIC_PAGES.changePassword}">Change Password</a>`
  )
  return router.get(`/${PUBLIC_PAGES.points}`, (_request, response) =>
    sendPage(response, 'Points', NO_PAYMENTS)
  )
}
