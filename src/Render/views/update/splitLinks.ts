const WEB_ADDRESS = /(https?:\/\/(?:www\.)?[-\w@%.&#;=]{1,256}\.[a-zA-Z\d()]{1,6}\b[-\w@()%.&#;?/=]*)/

/** A line of the release notes as runs of plain text and web addresses. */
export const splitLinks = (line: string) =>
  line
    .split(WEB_ADDRESS)
    .map((text, index) => ({ text, isLink: index % 2 === 1 }))
    .filter(({ text }) => text)
