const scramble = (text: string, digit: number) => text.slice(0, digit) + text + text.slice(digit) + digit

function unscramble(text: string): string {
  const length = (text.length - 1) / 2
  const start = Math.min(Number(text.at(-1)), length)
  return text.slice(start, start + length)
}

const randomDigit = () => Math.floor(Math.random() * 10)

/** How a project file keeps its passwords: readable by the program, not at a glance. */
export const enPassword = (password: string, digits = [randomDigit(), randomDigit()]) =>
  digits.reduce(scramble, password)

export const dePassword = (scrambled: string) => unscramble(unscramble(scrambled))
